#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/BaseRoomUIController.h"

class AmbientSpawnNode;
class CharacterAnimationController;
class CurrencyButton;
class DailySpinUIController;
class Label;
class Sprite;
class TweenRotation;
class Widget;

// The lucky wheel. Its hand turns until it points at what the server says has been won; somebody of the
// company stands beside it and keeps the time of the next free turn.
class DailySpinUIHub final : public BaseRoomUIController {
 public:
  static constexpr std::string_view UIKey = "DailySpinUI";
  static void Describe(Type<DailySpinUIHub>& type);

  static void Show();

  void FreeSpinButtonPress() { Spin({}); }
  void CurrencyButtonPress();
  void InfoButtonPress();
  void OnLootBoxComplianceClicked();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

 protected:
  void OnBackClicked() override;  // not while it turns

 private:
  static DailySpinUIController& Controller();

  Routine PlayOpeningSounds();
  void OnInfoLoaded();
  void OnCollected();
  void OnRefused();
  void SetupSectors();
  void UpdateSpinButtons();
  void ResetSpinner();
  void SetAnimating(bool animating);
  void ShowRemainingTime();
  void Say(const std::string& text);

  void Spin(const std::vector<Currency>& costs);
  Routine Turn();
  void ShowPrize();
  void OnPrizeTaken();

  void InviteHost();
  void OnHostArrived(const Ref<Object>& figure);

  std::string characterProtoId;  // the host
  float spinDegrees = -1090;
  Ref<TweenRotation> spinnerStopTween;
  std::vector<Ref<Sprite>> circleList, sectorIcons;
  std::vector<Ref<Widget>> sectorNodes;  // from the top against the clock
  Ref<Widget> evening, bigRingGlowEffect, FreeSpinButton, speechBubble;
  Ref<CurrencyButton> SpinButton;
  Ref<Label> speechBubbleText;
  Ref<Widget> odds;  // explains the odds, with a link to more about them; hidden if there is none

  Listening _heard;
  Ref<AmbientSpawnNode> _hostNode;
  Ref<CharacterAnimationController> _host;
  std::vector<Currency> _costSnapshot;  // what the turn under way costs
  bool _animating = false, _sectorsLoaded = false;
};
