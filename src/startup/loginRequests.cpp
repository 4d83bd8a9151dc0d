// How the login window asks its two services.
#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "net/HttpUtil.h"
#include "startup/Login.h"

using Tarn::CommonVariable;

namespace {

// As a value in an address.
std::string escaped(const std::string& text) {
  constexpr const char* digits = "0123456789ABCDEF";
  std::string out;
  // The bytes are unsigned, so isalnum gets a value it allows and the shift and mask give 0 to 15
  // as an index. A space, 0x20, becomes %20.
  for (const unsigned char c : text)
    if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~')
      out += char(c);
    else
      out += {'%', digits[c >> 4], digits[c & 15]};
  return out;
}

}  // namespace

void Login::request(const std::string& url, const nlohmann::ordered_json& body, Answered answered,
                    const HttpHeaders& header, const char* method) {
  // A missing answer reaches the handler as an empty text, which LoginNotes::read tells the player
  // as no answer.
  auto hand = mine([this, answered](std::optional<std::string> ret) { (this->*answered)(ret.value_or("")); });
  Net::HttpUtil::PostRequest(url, JsonHelper::ToJsonStr(body), header, hand, "", method, this);
}

void Login::askAccountService(const char* api, const nlohmann::ordered_json& body, Answered answered,
                              const HttpHeaders& header) {
  // The base address is read at each call, so Servers::use has to run before the first request.
  request(CommonVariable::sdkHttpBase + CommonVariable::NetAPI.at(api), body, answered, header);
}

void Login::askRouteService(const char* api, const nlohmann::ordered_json& body, Answered answered) {
  request(CommonVariable::gameHttpBase + CommonVariable::NetAPI.at(api), body, answered);
}

// The code is appended to the address with nothing between, so the entry in NetAPI must end where
// the value begins. Without the escaping, a & in the code would cut the value short.
void Login::exchangeCode(const char* api, const std::string& code) {
  request(CommonVariable::sdkHttpBase + CommonVariable::NetAPI.at(api) + escaped(code),
          nlohmann::ordered_json::object(), &Login::onSdkHttpCallback, {}, "GET");
}
