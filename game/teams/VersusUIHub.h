#pragma once

#include "game/cellar/Event.h"
#include "game/teams/VersusScreenParams.h"
#include "game/ui/framework/UIElement.h"

class BattleInstance;
class CharacterInstance;
class CurrencyButton;
class HeroList;
class Label;
class SmartUITexture;
class TabRow;
class UITopBarHub;
class VersusBondsInfoHub;
class VersusInfoBar;
class VersusModifiersInfoHub;
class VersusPveHub;
class VersusPvpHub;
class VersusSlots;
class VersusSpecialInfoHub;
class VersusTeamLeaderInfoHub;
class VersusTeamSynergyInfoHub;

// The screen before every battle: the team on the left, the enemy or a panel about the team on the right, the
// other heroes below. It changes the SuperteamManager's copy of the teams, which goes to the server with the
// tap on "fight", or else when the screen is left.
class VersusUIHub final : public UIElement, public IEventListener {
 public:
  static constexpr const char* UIKey = "versus";
  static void Describe(Type<VersusUIHub>& type);

  // For a battle of the story or of a live event.
  static VersusScreenParams GenerateParams(const std::string& scriptedBattleId);
  static void Show(const VersusScreenParams& params);

  void OnTeamClicked(int32_t teamNum);
  void OnAddHeroToSuperTeam(const std::string& characterID);  // into the first free slot
  void OnRemoveHeroFromSuperTeam(const std::string& characterID);
  void OnFightClicked();
  void OnBackClicked();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { OnBackClicked(); }
  bool HandleEvent(const IEvent& event) override;

 private:
  void SetupSidePanel();
  void SetupBattleButton();
  std::shared_ptr<BattleInstance> PvpBattle() const;
  void SetRecommendedPowerScore(int32_t score);
  void OnInfoPanelOpened();
  void OnInfoPanelsClosed();

  void PopulatePickerGrid();
  void OnTeamEdited();
  void UpdateSuperTeam();
  void UpdateSuperteamDisplay();
  void UpdateSuperteamLabelPowerLabel();
  void UpdateConditions();

  bool IsTeamReady() const;
  void SetFightStarted(bool started);

  Ref<SmartUITexture> backdrop;
  Ref<TabRow> teamButtons;
  Ref<VersusSlots> slots;
  Ref<HeroList> heroList;
  Ref<Label> teamPowerLabel, PlayerName, LeaderMoveDescription;
  Ref<VersusPveHub> PveHub;
  Ref<VersusPvpHub> PvpHub;
  Ref<VersusInfoBar> infoBar;
  Ref<VersusTeamSynergyInfoHub> TeamSynergyInfoHub;
  Ref<VersusTeamLeaderInfoHub> TeamLeaderInfoHub;
  Ref<VersusBondsInfoHub> BondsInfoHub;
  Ref<VersusModifiersInfoHub> ModifiersInfoHub;
  Ref<VersusSpecialInfoHub> SpecialInfoHub;
  Ref<CurrencyButton> fightCostButton;
  Ref<Object> fightButtonContainer, Scrim, VSIcon;

  VersusScreenParams _params;
  Ref<UITopBarHub> _topBar;
  int32_t _recommendedPowerScore = 0;
  bool _superTeamUpdated = false;      // the server has been sent the teams as they are now
  bool _willTransitionStates = false;  // it is being left, or a fight is being started
};
