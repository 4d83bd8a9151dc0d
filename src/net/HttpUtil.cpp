/*
 * Sends HTTP requests in two ways. The long PostRequest adds the token, app id and trace headers
 * and runs as a coroutine on an HttpRequester, which hands the body or nothing to the callback.
 * The other calls build their request with plain(): Http() blocks for the answer, HttpAsync()
 * returns a PendingText to be polled, and the short PostRequest looks at no answer. Http() and
 * Result() share textOf(), so both report errors alike.
 */
#include "net/HttpUtil.h"

#include "core/CommonVariable.h"
#include "core/JsonHelper.h"
#include "core/OrlDebug.h"
#include "core/deviceInfo.h"
#include "engine/hotfix.h"
#include "engine/scene.h"

using Tarn::CommonVariable;

MEMBERS(Net::HttpUtil, void,
        (PostRequest,
         void(const std::string&, const std::string&, const HttpHeaders&, Answered, const std::string&,
              const std::string&, Ref<Component>),
         void(const std::string&, const std::string&)),
        Http,
        (HttpGet, std::string(const std::string&),
         std::string(const std::string&, const std::string&, const Texts&)),
        HttpPost, HttpAsync, HttpGetAsync, trace)
MEMBERS(Net::HttpUtil::PendingText, void, IsCompleted, Result)

namespace {

constexpr double patience = 15;  // seconds

// Waits for the answers; one for each object that asks.
class HttpRequester : public Component {
 public:
  // The request and the callback are taken by value, because the coroutine outlives the call that
  // started it and references could dangle after co_await.
  Routine ask(HttpRequest request, Net::HttpUtil::Answered callback) {
    const HttpAnswer answer = co_await Http::send(std::move(request), *this);
    if (answer.ok()) {
      OrlDebug::Log("Form upload complete And receive data :");
      if (callback) callback(answer.body);
      co_return;
    }
    // An answer that isn't ok but has no error text did come from the server, so its status is
    // logged with "True"; otherwise the error text is logged with "False".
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
  // update() overwrites equal keys, so a value from deviceInfo() wins over one set above.
  trace.update(deviceInfo());
  return JsonHelper::ToJsonStr(trace);
}

void Net::HttpUtil::PostRequest(const std::string& url, const std::string& _postData,
                                const HttpHeaders& header, Answered callback, const std::string& token,
                                const std::string& method, Ref<Component> owner) {
  HOTFIX(url, _postData, header, callback, token, method, owner);
  // The address is logged only up to its "?", which keeps the query's values out of the log.
  // Without a "?", find() gives npos and substr() takes the whole address.
  OrlDebug::Log("===============> on post request " + url.substr(0, url.find('?')));
  HttpRequest request(url);
  request.method = method.empty() ? "POST" : method;
  request.headers = header;
  // These are appended, not replaced: a header of the same name from the caller stays in the list
  // ahead of them.
  request.headers.emplace_back("Authorization", token);
  request.headers.emplace_back("orlAppId", CommonVariable::orlAppId);
  request.headers.emplace_back("trace", trace());
  request.headers.emplace_back("Content-Type", "application/json;charset=utf-8");
  // The content type promises JSON, so empty data goes out as an empty object.
  request.body = _postData.empty() ? "{}" : _postData;
  request.timeout = patience;
  SceneObject& asking = owner ? owner->object() : Scene::keptRoot();
  asking.need<HttpRequester>().ask(std::move(request), std::move(callback));
}

// --- Plain requests ---

namespace {

constexpr const char* jsonType = "application/json;charset=utf-8";

// Empty arguments choose the defaults, GET and JSON, on which callers such as HttpGet() rely when
// they pass "".
HttpRequest plain(const std::string& url, const std::string& method, const std::string& contenttype,
                  const HttpHeaders& header, const std::string& data) {
  HttpRequest request(url, method.empty() ? "GET" : method, header, data);
  request.headers.emplace_back("Content-Type", contenttype.empty() ? jsonType : contenttype);
  request.timeout = patience;
  return request;
}

// There are three outcomes: a failed request throws its error text, status 200 gives the body, and
// any other status gives a JSON text. A 404 becomes state "404" with a tip that ends in
// "code=404".
std::string textOf(const HttpAnswer& answer) {
  if (!answer.error.empty()) throw std::runtime_error(answer.error);
  if (answer.status == 200) return answer.body;
  const std::string status = std::to_string(answer.status);
  return JsonHelper::ToJsonStr({{"state", status}, {"tip", "请求错误:code=" + status}});
}

// The map sorts by key, so {b: "x y", a: "1"} gives "?a=1&b=x%20y". No data gives an empty text,
// which leaves the address as it is.
std::string query(const Net::HttpUtil::Texts& data) {
  std::string text;
  for (const auto& [key, value] : data)
    text += (text.empty() ? "?" : "&") + Net::HttpUtil::escaped(key) + "=" + Net::HttpUtil::escaped(value);
  return text;
}

}  // namespace

std::string Net::HttpUtil::escaped(const std::string& text) {
  constexpr const char* digits = "0123456789ABCDEF";
  std::string out;
  // The bytes must be unsigned: a negative char would be invalid for isalnum() and give a negative
  // index into digits. The byte 0xE6 becomes "%E6", from 14 and 6.
  for (const unsigned char c : text)
    if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~')
      out += char(c);
    else
      out += {'%', digits[c >> 4], digits[c & 15]};
  return out;
}

void Net::HttpUtil::PostRequest(const std::string& url, const std::string& _postData) {
  HOTFIX(url, _postData);
  ::Http::send(plain(url, "POST", "", {}, _postData.empty() ? "{}" : _postData));
}

std::string Net::HttpUtil::Http(const std::string& url, const std::string& method,
                                const std::string& contenttype, const HttpHeaders& header,
                                const std::string& data) {
  HOTFIX_VALUE(url, method, contenttype, header, data);
  // The leading :: is needed, as a bare Http within HttpUtil would name this method.
  return textOf(::Http::sendNow(plain(url, method, contenttype, header, data)));
}

std::string Net::HttpUtil::HttpGet(const std::string& url) {
  HOTFIX_VALUE(url);
  return Http(url, "", "", {}, "");
}

std::string Net::HttpUtil::HttpGet(const std::string& url, const std::string& api, const Texts& data) {
  HOTFIX_VALUE(url, api, data);
  return Http(url + api + query(data), "GET", "", {}, "");
}

// Unlike in HttpGet(), the data travels as a JSON body and not in the address.
std::string Net::HttpUtil::HttpPost(const std::string& url, const std::string& api, const Texts& data) {
  HOTFIX_VALUE(url, api, data);
  return Http(url + api, "POST", "", {}, JsonHelper::ToJsonStr(data));
}

std::shared_ptr<Net::HttpUtil::PendingText> Net::HttpUtil::HttpAsync(const std::string& url,
                                                                     const std::string& method,
                                                                     const std::string& contenttype,
                                                                     const HttpHeaders& header,
                                                                     const std::string& data) {
  HOTFIX_VALUE(url, method, contenttype, header, data);
  return std::make_shared<PendingText>(
      PendingText{::Http::send(plain(url, method, contenttype, header, data))});
}

std::shared_ptr<Net::HttpUtil::PendingText> Net::HttpUtil::HttpGetAsync(const std::string& url,
                                                                        const std::string& api,
                                                                        const Texts& data) {
  HOTFIX_VALUE(url, api, data);
  return HttpAsync(url + api + query(data), "GET", "", {}, "");
}

// Call it only once IsCompleted() is true; before that it throws instead of waiting. The text is
// worked out anew on each call, so a failed request throws every time.
std::string Net::HttpUtil::PendingText::Result() const {
  HOTFIX_VALUE(this);
  if (!call.over()) throw std::logic_error("the answer hasn't come yet");
  return textOf(call.result());
}
