#pragma once

#include "game/battle/VersusScreenParams.h"
#include "game/teams/BaseVersusHub.h"
#include "game/ui/framework/ScreenOf.h"

class BattleInstance;
class CurrencyButton;
class TabRow;
class VersusBondsInfoHub;
class VersusPveHub;
class VersusPvpHub;
class VersusSpecialInfoHub;
class VersusTeamSynergyInfoHub;

// The screen before most battles: the team on the left, the enemies or a panel about the team on the right,
// and the other heroes below. It changes the SuperteamManager's copy of the teams. This is sent to the server
// a few seconds after the last change, by the tap on "fight", and when the screen closes.
class VersusUIHub final : public ScreenOf<Json::Value, BaseVersusHub> {
 public:
  static constexpr const char* UIKey = VersusScreenParams::UIKey;
  static void Describe(Type<VersusUIHub>& type);

  void OnTeamClicked(int32_t teamNum);
  void OnAddHeroToSuperTeam(const std::string& characterID);  // to the first free place
  void OnRemoveHeroFromSuperTeam(const std::string& characterID);
  void OnFightClicked();

  using BaseVersusHub::OnExit;
  void OnEnter(const Json::Value& query) override;
  void OnExit(int32_t direction) override;

 private:
  void SetupSidePanel();
  void SetupBattleButton();
  std::shared_ptr<BattleInstance> PvpBattle() const;
  void SetRecommendedPowerScore(int32_t score);
  void OnInfoPanelOpened();
  void OnInfoPanelsClosed();

  void PopulatePickerGrid() override;
  void OnTeamEdited();
  void UpdateSuperTeam() override;
  void UpdateSuperteamDisplay();
  void UpdateSuperteamLabelPowerLabel();
  void UpdateConditions();

  bool IsTeamReady() const;
  void StartFight();

  Ref<TabRow> teamButtons;
  Ref<Label> PlayerName;
  Ref<VersusPveHub> PveHub;
  Ref<VersusPvpHub> PvpHub;
  Ref<VersusTeamSynergyInfoHub> TeamSynergyInfoHub;
  Ref<VersusBondsInfoHub> BondsInfoHub;
  Ref<VersusSpecialInfoHub> SpecialInfoHub;
  Ref<CurrencyButton> fightCostButton;
  Ref<Object> fightButtonContainer, VSIcon;

  VersusScreenParams _params;
  int32_t _recommendedPowerScore = 0;
  bool _superTeamUpdated = false;  // whether the server already has the present teams
};
