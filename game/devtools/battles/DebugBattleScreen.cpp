#include <filesystem>
#include <iostream>

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/TextInput.h"
#include "game/campaign/CampaignManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/MapPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/battles/DebugBattleController.h"
#include "game/devtools/menu/Choices.h"
#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

std::string InSeconds(float seconds) {
  return std::to_string(std::lround(seconds)) + " s";
}

std::string Summary(const DebugBattleController& batch) {
  if (!batch.Problem().empty()) return batch.Problem();
  if (batch.CurrentBattleIndex() == 0) return "";
  return "Won " + std::to_string(batch.Victories()) + " of " + std::to_string(batch.CurrentBattleIndex()) +
         ", in " + InSeconds(batch.GetTotalTimeElapsed());
}

std::vector<std::string> BattlesOnMaps() {
  OstrelApp& app = *OstrelApp::Instance();
  std::vector<std::string> battles;
  for (const auto& campaign : app.GetCampaignManager().AvailableCampaigns()) {
    for (const CampaignMap& chapter : campaign->Maps) {
      for (const std::string& id : {chapter.NormalMapID(), chapter.HardMapID()}) {
        const auto map = app.GetProtoDB().GetPrototype<MapPrototype>(id);
        if (!map) continue;
        for (const auto& [name, node] : map->Nodes)
          battles.insert(battles.end(), node.Battles.begin(), node.Battles.end());
      }
    }
  }
  std::ranges::sort(battles);
  return battles;
}

// Chooses the battle, and shows the progress of the run.
class DebugBattleScreen final : public UIElement, public IInputReceiver {
 public:
  static constexpr const char* UIKey = "debugBattles";
  static void Describe(Type<DebugBattleScreen>& type);

  void OnCloseClick();
  void OnSearch();
  void OnStart();
  void OnEnemiesClick();
  void OnStop() { DebugBattleController::Get().Stop(); }

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnFrame() override;
  int32_t InputReceiverPriority() const override { return belowTheDebugMenu; }
  void OnProcessInput(InputType) override { OnCloseClick(); }

 private:
  static constexpr int32_t belowTheDebugMenu = 999;

  void OnChosen(const std::string& battle);

  Ref<Choices> battles;
  Ref<TextInput> search, times;
  Ref<Label> battle, team, state, result, file;
  Ref<ProgressBar> progress;
  Ref<UIButton> start, stop;
};

void DebugBattleScreen::Describe(Type<DebugBattleScreen>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(DebugBattleScreen, battles, search, times, battle, team, state, result, file, progress, start,
              stop);
  type.Operation("OnCloseClick", &DebugBattleScreen::OnCloseClick);
  type.Operation("OnSearch", &DebugBattleScreen::OnSearch);
  type.Operation("OnStart", &DebugBattleScreen::OnStart);
  type.Operation("OnEnemiesClick", &DebugBattleScreen::OnEnemiesClick);
  type.Operation("OnStop", &DebugBattleScreen::OnStop);
}

void DebugBattleScreen::OnCloseClick() {
  App().GetUIManager().RemoveFromLayer(UILayerEnums::DebugLayer, &Owner());
}

void DebugBattleScreen::OnEnter(int32_t, const std::any&) {
  App().GetUIManager().GetInputDispatcher().RegisterReceiver(this);
  OnSearch();
}

void DebugBattleScreen::OnExit(int32_t) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

void DebugBattleScreen::OnSearch() {
  battles->Fill(Choices::Matching(BattlesOnMaps(), search->Value()), {this, &DebugBattleScreen::OnChosen});
}

// Each table is about one battle only, so this cannot change during a run.
void DebugBattleScreen::OnChosen(const std::string& battle) {
  DebugBattleController& batch = DebugBattleController::Get();
  if (!batch.IsRunning()) batch.ScriptedBattle = battle;
}

// The battle's own enemies, or one of the teams in the folder of the attackers.
void DebugBattleScreen::OnEnemiesClick() {
  DebugBattleController& batch = DebugBattleController::Get();
  if (batch.IsRunning()) return;
  std::vector<std::string> teams{""};
  std::vector<std::string> files =
      Folder(Resources::Package() + std::string(DebugBattleController::TeamFolder)).Names();
  std::ranges::sort(files);
  for (const std::string& name : files) {
    const std::string path = std::string(DebugBattleController::TeamFolder) + name;
    if (path != batch.SuperTeamFilePath) teams.push_back(path);
  }
  const auto now = std::ranges::find(teams, batch.DefenderTeamFilePath);
  batch.DefenderTeamFilePath = now == teams.end() || std::next(now) == teams.end() ? "" : *std::next(now);
}

void DebugBattleScreen::OnStart() {
  DebugBattleController& batch = DebugBattleController::Get();
  const int32_t wanted = std::atoi(times->Value().c_str());
  if (wanted > 0) batch.PlayXtime = wanted;
  try {
    batch.StartTestBattle({});
  } catch (const std::exception& problem) {
    result->SetText(problem.what());
  }
}

void DebugBattleScreen::OnFrame() {
  const DebugBattleController& batch = DebugBattleController::Get();
  const int32_t done = batch.CurrentBattleIndex(), all = batch.PlayXtime;
  const bool isRunning = batch.IsRunning();
  battle->SetText(Choices::Readable(batch.ScriptedBattle));
  const std::string& enemies = batch.DefenderTeamFilePath;
  team->SetText(enemies.empty() ? "Against its own enemies"
                                : "Against " + Choices::Readable(std::filesystem::path(enemies).stem()));
  start->Owner().SetActive(!isRunning);
  stop->Owner().SetActive(isRunning);
  progress->SetValue(static_cast<float>(done) / static_cast<float>(std::max(all, 1)));
  state->SetText(isRunning ? std::to_string(done) + " of " + std::to_string(all) + ", " +
                                 InSeconds(batch.GetEstimatedTimeRemaining(done, all)) + " left"
                           : std::to_string(all) + " battles");
  if (done > 0 || !batch.Problem().empty()) result->SetText(Summary(batch));
  if (!isRunning && done > 0)
    file->SetText(std::filesystem::weakly_canonical(batch.GenerateResultFilePath()).filename());
}

// Without a window, it fights at once, prints where the table is, and ends the game.
struct DebugBattles final : DeveloperTool {
  void Start(OstrelApp& app) override {
    if (Graphics::IsOpen()) {
      if (World::FindFirst<DebugBattleScreen>()) return;
      app.GetUIManager().AppendToLayer(UILayerEnums::DebugLayer, DebugBattleScreen::UIKey);
      return;
    }
    DebugBattleController::Get().StartTestBattle(Action<>(&DebugBattles::Tell));
  }

  static void Tell() {
    const DebugBattleController& batch = DebugBattleController::Get();
    std::cout << Summary(batch) << "\n"
              << std::filesystem::weakly_canonical(batch.GenerateResultFilePath()).string() << std::endl;
    World::Quit();
  }
};

const Json::Registered<DebugBattleScreen> screen;
const Json::Registered<DebugBattles> tool;

}  // namespace
