// The tutorial and the cutscenes.
#include <sstream>

#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Toggle.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/devtools/menu/Choices.h"
#include "game/devtools/menu/DebugScreenController.h"
#include "game/profile/Profile.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "json/Converter.h"

void DebugScreenController::DescribeStory(Type<DebugScreenController>& type) {
  using Menu = DebugScreenController;
  JSON_FIELDS(DebugScreenController, cutsceneSort, cutsceneSelector, forceSeenAllToggle);
  type.Operation("OnCutsceneSort", &Menu::OnCutsceneSort);
  type.Operation("OnSkipFTUE", &Menu::OnSkipFTUE);
  type.Operation("OnForceSeenAllFlagsChanged", &Menu::OnForceSeenAllFlagsChanged);
  type.Operation("OnClearSeenFlagsClicked", &Menu::OnClearSeenFlagsClicked);
  type.Operation("OnShowSeenFlags", &Menu::OnShowSeenFlags);
}

// --- cutscenes

void DebugScreenController::FillCutscenes() {
  const auto loaded = [this](const DataFile& file) {
    if (file.asset)
      _scenes = Json::Converter::AsStringList(ReadDataFile(file, "Unable to load the scenes: "));
    OnCutsceneSort();
  };
  App().GetDataManager().TextLoader()(Files::cutscenesFile, {this, loaded});
}

// Shows the cutscenes whose names contain the text.
void DebugScreenController::OnCutsceneSort() {
  cutsceneSelector->Fill(Choices::Matching(_scenes, cutsceneSort->Value()),
                         {this, &DebugScreenController::OnTestCutscenes});
}

void DebugScreenController::OnTestCutscenes(const std::string& scene) {
  OnCloseClick();
  App().GetCutsceneManager().PlayCutscene(scene, Action<>(&DebugScreenController::Show), true, true, 0);
}

// --- the tutorial

static void CollectFlags(const Json::Value& steps, std::vector<std::string>& flags) {
  for (const Json::Value step : steps.Elements()) {
    for (const char* member : {"SeenFlag", "RequiredSeenFlag", "NotSeenFlag"}) {
      std::istringstream list(step[member].Text());
      for (std::string flag; std::getline(list, flag, ';');) {
        if (std::ranges::find(flags, flag) == flags.end()) flags.push_back(flag);
      }
    }
    CollectFlags(step["Children"], flags);
  }
}

// Sets every flag that a step of the tutorial sets or checks.
void DebugScreenController::OnSkipFTUE() {
  const auto loaded = [this](const DataFile& file) {
    if (!file.asset) return Say("There is no tutorial");
    std::vector<std::string> flags;
    CollectFlags(ReadDataFile(file, "Unable to load the tutorial: "), flags);
    const Action<> done(this, [this] { Say("The tutorial is over"); });
    App().GetProfile().ProfileData().TryMarkAsSeen(flags, done);
  };
  Say("The tutorial ends ...");
  App().GetDataManager().TextLoader()(Files::ftueFile, {this, loaded});
}

// Until the game ends, there are no lessons, whatever the player has seen.
void DebugScreenController::OnForceSeenAllFlagsChanged() {
  App().GetGlobalConfig().enableFTUE = !forceSeenAllToggle->Value();
}

void DebugScreenController::OnClearSeenFlagsClicked() {
  Ask(ServerClearSeenFlags, Json::Value::Object(), [](const Json::Value&) { App().Relaunch(); });
}

void DebugScreenController::OnShowSeenFlags() {
  const auto answered = [this](const Json::Value& result) {
    const std::vector<std::string> flags = Json::Converter::AsStringList(result["SeenFlags"]);
    for (const std::string& flag : flags) LoggingManager::Log("Seen flag: " + flag);
    Say("The server knows " + std::to_string(flags.size()) + " flags. The log names them.");
  };
  Ask(ServerGetServerSideFTUEFlags, Json::Value::Object(), {this, answered});
}
