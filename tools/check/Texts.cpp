#include "tools/check/ContentReading.h"

// Every value that begins with "tf_" must be the id of a text, whatever field it is in.
namespace {

void CheckTexts(ContentReading& content, const Json::Value& root) {
  content.EachText(root, [&](const Json::Value& value) {
    const std::string_view text = value.View();
    if (text.starts_with("tf_") && !text.ends_with('_') && text.find('{') == text.npos)
      content.Names("text", value.Text());
  });
}

const Check check([](ContentReading& content) {
  // The code may join a text from parts, and some of these are empty.
  content.Each(content.Open("Text_English"), [&](const Json::Value& text) {
    content.Expect(!text.View().empty() || content.Key().starts_with("tf_"), "it says nothing");
  });
  for (const std::string& table : content.TableNames()) CheckTexts(content, content.Open(table));
  for (const std::string& file : content.Files()) {
    const bool isAsWritten =
        file.starts_with("resources/") || file.starts_with("assets/") || file.starts_with("server/");
    if (isAsWritten && file.ends_with(".json")) CheckTexts(content, content.OpenFile(file));
  }
  CheckTexts(content, content.OpenFile("streaming/GlobalConfig.txt"));
});

}  // namespace
