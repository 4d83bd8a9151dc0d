// How the login window asks its two services.
#include "startup/Login.h"

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "net/HttpUtil.h"

using Tarn::CommonVariable;

void Login::request(const std::string& url, const nlohmann::ordered_json& body, Answered answered,
                    const HttpHeaders& header, const char* method) {
  // A reply without a value becomes "", so the answering methods test for an empty string and need
  // no optional.
  auto hand = mine([this, answered](std::optional<std::string> ret) { (this->*answered)(ret.value_or("")); });
  Net::HttpUtil::PostRequest(url, JsonHelper::ToJsonStr(body), header, hand, "", method, this);
}

void Login::askAccountService(const char* api, const nlohmann::ordered_json& body, Answered answered,
                              const HttpHeaders& header) {
  // at() throws for a name that NetAPI doesn't hold, so each api passed in needs an entry there.
  request(CommonVariable::sdkHttpBase + CommonVariable::NetAPI.at(api), body, answered, header);
}

void Login::askRouteService(const char* api, const nlohmann::ordered_json& body, Answered answered) {
  request(CommonVariable::gameHttpBase + CommonVariable::NetAPI.at(api), body, answered);
}

void Login::exchangeCode(const char* api, const std::string& code, Answered answered) {
  // The code becomes part of the address. Escaping keeps characters such as "&" or "/" in it from
  // changing the address.
  request(CommonVariable::sdkHttpBase + CommonVariable::NetAPI.at(api) + Net::HttpUtil::escaped(code),
          nlohmann::ordered_json::object(), answered, {}, "GET");
}
