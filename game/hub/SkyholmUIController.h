#pragma once

#include "engine/toolkit/Button.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/app/EventManager.h"
#include "game/ui/framework/UIElement.h"

class OstrelApp;

// The screen over the hall: who the player is, what the company owns, and the ways to every feature.
class SkyholmUIController final : public UIElement, public IEventListener {
 public:
  static constexpr const char* UIKey = "skyholm.ui";
  static constexpr EventName<> SkyholmUICreatedEvent{"SkyholmUICreated"};
  static constexpr EventName<> SkyholmUIRemovedEvent{"SkyholmUIRemoved"};
  static void Describe(Type<SkyholmUIController>& type);

  // The one that is open, if any.
  static Ref<SkyholmUIController> GetActive();

  // --- set by the layout
  Ref<Label> usernameLabel, userLevelLabel, userLevelProgressPercentage;
  Ref<ProgressBar> userLevelProgress;
  Ref<Label> energyLabel, heroPointsLabel, tempusLabel;  // later: UITopBarHub
  Ref<Label> heroesLabel, teamsLabel, missionLabel, storeLabel;
  Ref<Label> eventsLabel, allianceLabel, socialLabel, chatLabel;
  Ref<Button> optionsButton;
  std::vector<Ref<Object>> ContainerButtons;
  std::vector<Ref<Grid>> Grids;
  Ref<Widget> notice;
  Ref<Label> noticeLabel;

  // One quiet line over the buttons, gone again after a moment.
  void ShowNotice(const std::string& text);

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override;
  bool HandleEvent(const IEvent& event) override;

  // --- bound to the buttons in the layout
  void OnHeroesClick();
  void OnSuperteamClick();
  void OnTournamentsAchievementClick();
  void OnShopClick();
  void OnEventsButtonClick();
  void OnAllianceClick();
  void OnInboxClick();
  void OnChatClick();
  void OnOptionsClick();

 private:
  void SetCaptions();
  void SetButtonsVisible(bool visible);
  void UpdateCurrencies();
  void UpdateName(const std::string& name);
  void UpdateLevel(int32_t level, int64_t xp);
  void SayNotYet(const Ref<Label>& feature);

  Ref<OstrelApp> _app;  // while the screen is entered
  int32_t _updateTask = -1;
};
