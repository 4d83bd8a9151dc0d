/*
 * Pins what JsonHelper makes of text and what text it makes of values: which input counts as
 * valid, what stands in for input that cannot be read, and how member order survives.
 */
#include <gmock/gmock.h>

#include "core/JsonHelper.h"

using nlohmann::json;

TEST(CoreJson, TextsAreCheckedAndMadeObjects) {
  const struct {
    const char* text;
    bool valid;
    json object;
  } cases[] = {
      {"", false, json::object()},
      {" {\"a\": [1, 2]}\n", true, {{"a", {1, 2}}}},
      {R"({"a": "1&nbsp;2&nbsp;"})", true, {{"a", "12"}}},
      {R"({"a": })", false, {{"res", R"( {"a": })"}}},
      {"[1, 2", false, {{"res", " [1, 2"}}},
      {"word", false, {{"res", " word"}}},
      {"5", false, {{"res", " 5"}}},
  };
  // Text that gives no object or array comes back under res with a space in front, so 5 becomes "
  // 5".
  for (const auto& one : cases) {
    SCOPED_TRACE(one.text);
    EXPECT_EQ(JsonHelper::IsValidJson(one.text), one.valid);
    EXPECT_EQ(JsonHelper::ToJObject(one.text), one.object);
  }
}

TEST(CoreJson, MembersKeepTheirOrderAndBrokenTextGoesOut) {
  EXPECT_EQ(JsonHelper::ToJsonStr({{"phone", "1"}, {"code", 2}, {"app", {1.5, "云"}}}),
            R"({"phone":"1","code":2,"app":[1.5,"云"]})");
  // E4 BA begins a three-byte character; the cut piece becomes one U+FFFD.
  EXPECT_EQ(JsonHelper::ToJsonStr({{"log", "half \xE4\xBA"}}), "{\"log\":\"half \xEF\xBF\xBD\"}");
  EXPECT_THAT(JsonHelper::ToList<int>("[3, 4]"), testing::ElementsAre(3, 4));
  EXPECT_TRUE(JsonHelper::ToList<int>("").empty());
}
