#include "net/HttpUtil.h"

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "core/OrlDebug.h"
#include "core/deviceInfo.h"
#include "engine/hotfix.h"
#include "engine/scene.h"

using Tarn::CommonVariable;

MEMBERS(Net::HttpUtil, void, PostRequest, trace)

namespace {

constexpr double patience = 15;  // seconds

// Waits for the answers; one for each object that asks.
class HttpRequester : public Component {
 public:
  Routine ask(HttpRequest request, Net::HttpUtil::Answered callback) {
    const HttpAnswer answer = co_await Http::send(std::move(request), *this);
    if (answer.ok()) {
      OrlDebug::Log("Form upload complete And receive data :");
      if (callback) callback(answer.body);
      co_return;
    }
    const bool refused = answer.error.empty();
    Log::error(refused ? str("status ", answer.status) : answer.error, refused ? "True" : "False");
    if (callback) callback(std::nullopt);
  }
  static void members(Class&);
};
MEMBERS(HttpRequester, Component)

}  // namespace

std::string Net::HttpUtil::trace() {
  HOTFIX_VALUE();
  nlohmann::ordered_json trace{{"channel", CommonVariable::channel},
                               {"versionCode", std::to_string(CommonVariable::versionCode)},
                               {"versionName", CommonVariable::versionName}};
  trace.update(deviceInfo());
  return JsonHelper::ToJsonStr(trace);
}

void Net::HttpUtil::PostRequest(const std::string& url, const std::string& _postData,
                                const HttpHeaders& header, Answered callback, const std::string& token,
                                const std::string& method, Ref<Component> owner) {
  HOTFIX(url, _postData, header, callback, token, method, owner);
  OrlDebug::Log("===============> on post request " + url.substr(0, url.find('?')));
  HttpRequest request(url);
  request.method = method.empty() ? "POST" : method;
  request.headers = header;
  request.headers.emplace_back("Authorization", token);
  request.headers.emplace_back("orlAppId", CommonVariable::orlAppId);
  request.headers.emplace_back("trace", trace());
  request.headers.emplace_back("Content-Type", "application/json;charset=utf-8");
  request.body = _postData.empty() ? "{}" : _postData;
  request.timeout = patience;
  SceneObject& asking = owner ? owner->object() : Scene::keptRoot();
  asking.need<HttpRequester>().ask(std::move(request), std::move(callback));
}
