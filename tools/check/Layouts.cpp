#include "game/ui/framework/LocalizedText.h"
#include "tools/check/Checks.h"
#include "tools/check/ContentReading.h"

namespace {

// A label's text is written in its component, or set from the layout that uses it.
void CheckTexts(ContentReading& content, const Json::Value& part) {
  const bool isLabel = part["class"].View() == "Label";
  content.Each(part, [&](const Json::Value& value) {
    const bool isText = isLabel ? content.Key() == "text" : content.Key().ends_with(":Label.text");
    if (isText && LocalizedText::IsTextId(value.View())) content.Names("text", value.Text());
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
