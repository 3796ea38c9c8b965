#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/BaseSkyholmRoomParams.h"
#include "game/ui/framework/ScreenOf.h"
#include "game/ui/kit/rewards/RewardsFlowData.h"

class Arrangement;
class BattleButton;
class CampaignPrototype;
class Label;
class ScriptedBattlePrototype;
class UIButton;
class UITopBarHub;

// The base of the screens that show the result of a battle. Each gets a RewardsFlowData, shows the battle in
// its own way, and leads back into the hub: to the map, to the heroes or to the hub itself.
class RewardsV2UIController : public ScreenOf<std::shared_ptr<RewardsFlowData>> {
 public:
  static void Describe(Type<RewardsV2UIController>& type);

  static void ShowFromBattleResults(const std::shared_ptr<BattleResultData>& results);
  // Opens the pop-up for rewards outside of battles. The texts are ids.
  static void ShowFromRewards(std::vector<Reward> rewards, RewardsFlowType flowType,
                              const std::string& titleLocKey, const std::string& headerLocKey,
                              Action<> onClose = {}, const std::string& buttonLocText = "",
                              LayerIndex layer = UILayerEnums::DefaultScreenOverlayLayer);

  using UIElement::OnExit;
  void OnEnter(const std::shared_ptr<RewardsFlowData>& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;  // to the map (campaign/results/BackToMap.cpp)
  virtual void OnGoHome();
  void OnUpgrade();
  void OnPlayAgain();

 protected:
  virtual void SetupFromBattle() = 0;
  // The currencies in the top bar, which only displays them.
  virtual std::vector<std::string> Currencies() const = 0;

  const BattleResultData& Results() const { return *_data->battleResults; }
  std::shared_ptr<const ScriptedBattlePrototype> Design() const;
  bool MapIsAvailable() const { return _campaign != nullptr; }
  void SetupButton(BattleButton& button, const std::string& battleId, const std::string& textId) const;
  // True only for the first press, because that one leaves the screen.
  bool TakePress() { return !std::exchange(_isHandlingPress, true); }
  // Opens on top of this screen, which goes on if that fails. Battle buttons ignore a second tap meanwhile.
  // If the player has not been told of a new level yet, that comes instead, and leads back here.
  void OpenVersusScreen(const std::string& battleId) const;
  void LeaveToRoom(const std::string& roomName, const std::shared_ptr<BaseSkyholmRoomParams>& params);

  Ref<Label> titleLabel, locationLabel;  // locationLabel is optional
  Ref<UITopBarHub> topBar;
  Ref<BattleButton> playAgainButton;  // optional, together with its grid
  Ref<UIButton> backToMap, upgradeButton;
  Ref<Arrangement> buttonGrid;
  // The row of ways back to the hub, and the button that replaces it while home is the only way. Both are
  // optional.
  Ref<Arrangement> waysBack;
  Ref<UIButton> onlyWayHome;

  std::shared_ptr<RewardsFlowData> _data;
  std::shared_ptr<const CampaignPrototype> _campaign;  // null if the battle is not on an open map
  int32_t _mapIndex = -1;
  std::string _mapId;  // the map in the mode that was played
  bool _unlockNewChapter = false;

 private:
  void OfferWaysBack();
  void FightOpponent(const std::string& battleId) const;
  void RememberPlace() const;  // campaign/results/BackToMap.cpp
  std::string Location() const;
  std::string Cutscene() const;
  void ShowTopBar();

  bool _isHandlingPress = false;
  Listening _heard;
};
