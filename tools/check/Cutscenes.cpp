#include "game/tutorial/FTUEStep.h"
#include "tools/check/ContentReading.h"

namespace {

const NameList cutscenes("cutscene", [](const ContentReading& content) {
  std::vector<std::string> names = content.TableNames();
  std::erase_if(names, [](const std::string& name) { return !name.starts_with("scene_"); });
  return names;
});

const NameList scrolls("text scroll", [](const ContentReading& content) {
  std::vector<std::string> names = content.TableNames();
  std::erase_if(names, [](const std::string& name) { return !name.ends_with("TextScroll"); });
  return names;
});

const Check lines([](ContentReading& content) {
  for (const std::string& name : content.TableNames()) {
    if (!name.starts_with("scene_")) continue;
    content.Each(content.Open(name), [&](const Json::Value& page) {
      content.Each(page,
                   [&](const Json::Value& line) { content.NamesIn(line, "CharacterProtoId", "Character"); });
    });
  }
});

void CheckStep(ContentReading& content, const Json::Value& step) {
  for (const char* text : {"Title", "Description", "OkButton"}) content.NamesIn(step, text, "text");
  content.NamesIn(step, "Cutscene", "cutscene");
  content.NamesIn(step, "ScriptedBattle", "ScriptedBattle");
  content.Expect(step["Action"].IsNull() || EnumTableOf(FTUEAction()).Find(step["Action"].View()).has_value(),
                 "there is no kind of step \"" + step["Action"].Text() + "\"");
  content.In(step, "Children", [&](const Json::Value& children) {
    content.Each(children, [&](const Json::Value& child) { CheckStep(content, child); });
  });
}

const Check tutorial([](ContentReading& content) {
  content.Each(content.Open("FTUE"), [&](const Json::Value& step) { CheckStep(content, step); });
  for (const std::string& scroll : content.All("text scroll"))
    content.NamesIn(content.Open(scroll), "Paragraphs", "text");
});

}  // namespace
