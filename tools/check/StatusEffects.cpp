#include "tools/check/ContentReading.h"

namespace {

// The bar under an effect's icon gets the color that has the icon's name.
const Check check([](ContentReading& content) {
  content.Each(content.Open("StatusEffectDetails"),
               [&](const Json::Value& effect) { content.NamesIn(effect, "Icon", "color"); });
  content.Each(content.Open("Moves"), [&](const Json::Value& move) {
    if (move["Lifecycle"]["Type"].View() == "TickLifecycle") content.NamesIn(move, "Icon", "color");
  });
});

const NameList colors("color", [](const ContentReading& content) {
  NameList::List names;
  for (const Json::Value color : content.Table("Colors").Elements()) names.push_back(color["Name"].Text());
  return names;
});

}  // namespace
