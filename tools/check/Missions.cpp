#include "tools/check/ContentReading.h"

// A goal names a deed and perhaps its details. Those are words of the server's code, and of nothing else.
namespace {

constexpr std::pair<std::string_view, std::string_view> details[] = {
    {"BattleID", "ScriptedBattle"}, {"MapID", "Map"}, {"CampaignID", "Campaign"}, {"HeroID", "Character"}};

std::string CodeOfServer(const ContentReading& content) {
  std::string code;
  for (const std::string& path : content.CodeFolders()) {
    if (!path.ends_with("server")) continue;
    const Folder folder(path);
    for (const std::string& file : folder.Names()) code += folder.Read(file).value();
  }
  return code;
}

void CheckGoal(ContentReading& content, const Json::Value& goal, const std::string& server) {
  const auto expectCounted = [&](const std::string& word) {
    const std::string quoted = "\"" + word + "\"";
    const bool isCounted = !word.empty() && server.find(quoted) != server.npos;
    content.Expect(isCounted || server.empty(), "the server counts no " + quoted);
  };
  expectCounted(goal["eventID"].Text());
  for (const std::string condition : {"condition1", "condition2", "condition3"}) {
    const std::string about = goal[condition].Text();
    if (about.empty()) continue;
    expectCounted(about);
    for (const auto& [detail, what] : details) {
      if (about == detail) content.NamesIn(goal, condition + "Value", what);
    }
  }
}

const Check check([](ContentReading& content) {
  const std::string server = CodeOfServer(content);
  content.EachInRecords("Mission", "goals",
                        [&](const Json::Value& goal) { CheckGoal(content, goal, server); });
});

}  // namespace
