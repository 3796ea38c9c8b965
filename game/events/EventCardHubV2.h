#pragma once

#include "engine/objects/Object.h"
#include "game/data/records/ScheduledEvent.h"

class BadgeBehaviour;
class CurrencyButton;
class Grid;
class Label;
class OstrelApp;
class SmartUITexture;
class Sprite;
class UIButton;

// A live event in the menu: its picture and text, its rules and rewards on the back, the time left, and the
// button that opens it.
class EventCardHubV2 final : public Component {
 public:
  static void Describe(Type<EventCardHubV2>& type);

  void Setup(OstrelApp& app, const ScheduledEvent& scheduledEvent);
  bool ClickGoButton();  // returns false if it cannot be opened
  void OnClickGoButton() { ClickGoButton(); }
  void OnClickPvPButton();
  void OnInfoToggle();
  void SetupPVPFTUE();  // lets the tutorial point at the button

  void OnFrame() override;

 private:
  void SetAffinityBG(CampaignAffinity affinity);
  void SetState(bool isOpen);
  void SetButton(UIButton& button, CampaignType type, bool isOpen);
  void UpdateTimer();
  void ShowSide(bool showsRules);

  Ref<Label> titleText, statusBannerText, imageDescriptionText, infoDescriptionText;
  std::vector<Ref<Sprite>> titleBackgrounds;  // by affinity
  Ref<SmartUITexture> eventImage;
  Ref<Object> images, rewards;
  Ref<Grid> potentialRewardsGrid;
  Ref<BadgeBehaviour> badge;
  Ref<UIButton> regularButton, pvpButton;
  Ref<Label> regularButtonLabel, pvpButtonLabel;
  Ref<CurrencyButton> currencyButton;

  ScheduledEvent _scheduledEvent;
  bool _lastOpenState = false;
};
