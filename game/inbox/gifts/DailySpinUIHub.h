#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/BaseRoomUIController.h"

class AmbientSpawnNode;
class CharacterAnimationController;
class CurrencyButton;
class DailySpinUIController;
class ItemRewardIconHub;
class Label;
class Sprite;
class TweenRotation;
class Widget;

// The lucky wheel. Its hand turns until it points at the reward that the server has chosen. One of the heroes
// stands next to it and tells when the next free turn is.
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
  void OnBackClicked() override;  // does nothing while the wheel turns

 private:
  static DailySpinUIController& Controller();

  Routine PlayOpeningSounds();
  void OnInfoLoaded();
  void OnCollected();
  void OnRefused();
  void SetupSectors();
  void LetPrizesGlimmer();  // until the wheel turns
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

  std::string characterProtoId;  // the hero next to the wheel
  float spinDegrees = -1090;
  Ref<TweenRotation> spinnerStopTween;
  std::vector<Ref<Sprite>> circleList, sectorIcons;
  std::vector<Ref<Widget>> sectorNodes;  // counterclockwise from the top
  Ref<Widget> evening, bigRingGlowEffect, FreeSpinButton, speechBubble;
  Ref<Widget> silentBubble;  // instead of the other one, while the wheel turns
  Ref<CurrencyButton> SpinButton;
  Ref<Label> speechBubbleText;
  Ref<Widget> odds;  // explains the odds, with a link to more about them; hidden if there is none

  Listening _heard;
  Ref<AmbientSpawnNode> _hostNode;
  Ref<CharacterAnimationController> _host;
  std::vector<Ref<ItemRewardIconHub>> _prizes;  // on the wheel
  std::vector<Currency> _costSnapshot;          // the price of the present turn
  bool _animating = false, _sectorsLoaded = false;
};
