#include "tools/check/Checks.h"
#include "tools/check/ContentReading.h"

namespace {

// As LocalizedText tells an id from words that are shown as they stand.
bool IsTextId(std::string_view text) {
  return text.find('_') != text.npos && text.find(' ') == text.npos;
}

// A label's text is written in its component, or set from the layout that uses it.
void CheckTexts(ContentReading& content, const Json::Value& part) {
  const bool isLabel = part["class"].View() == "Label";
  content.Each(part, [&](const Json::Value& value) {
    const bool isText = isLabel ? content.Key() == "text" : content.Key().ends_with(":Label.text");
    if (isText && IsTextId(value.View())) content.Names("text", value.Text());
    CheckTexts(content, value);
  });
}

}  // namespace

void CheckLayouts(ContentReading& content) {
  for (const std::string& file : content.Files()) {
    if (file.starts_with("resources/") && file.ends_with(".json"))
      CheckTexts(content, content.OpenFile(file));
  }
}
