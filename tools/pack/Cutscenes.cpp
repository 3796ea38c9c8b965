// A cutscene is written page by page:
//
//   [[{"who": "ashka", "at": "left", "act": "EmoteThinking", "says": "Listen."}, ...], ...]
//
// The lines of a page are shown side by side, so the first speaker must stand further to the left.
#include "json/Converter.h"
#include "tools/pack/Data.h"

static constexpr std::string_view places[] = {"left", "middle", "right"};

std::string AddCutscene(DataTables& tables, const std::string& name, const DataTables::File& file) {
  const std::string id = "scene_" + name;
  const Json::Value pages = Json::Value::Array();
  int32_t count = 0;
  for (const Json::Value page : file.root.Elements()) {
    const Json::Value lines = Json::Value::Array();
    const auto* before = std::begin(places);
    for (const Json::Value line : page.Elements()) {
      const std::string text = id + "_" + std::to_string(++count);
      const auto* const place = std::ranges::find(places, line["at"].View());
      if (place == std::end(places))
        throw std::invalid_argument("line " + std::to_string(count) + " has no place");
      if (place < std::exchange(before, place))
        throw std::invalid_argument("line " + std::to_string(count) +
                                    " would be read before the one that it answers");
      tables.Add("Text_English", text, line["says"], file.name);
      lines.Append(Json::Value::Object({{"CharacterProtoId", line["who"]},
                                        {"LocalizedText", text},
                                        {"Animation", line["act"]},
                                        {"PositionNode", static_cast<int32_t>(place - std::begin(places))}}));
    }
    pages.Append(lines);
  }
  tables.AddTable(id, {file.name, pages});
  tables.Append("CutsceneToc", id, file.name);
  return id;
}
