#pragma once

#include "game/cellar/Listening.h"
#include "game/hub/BaseRoomUIController.h"
#include "game/store/StoreOffer.h"
#include "game/ui/kit/rewards/LastingWidgetEffect.h"

class CurrencyButton;
class RewardShelf;
class UIButton;
class UITopBarHub;
class Widget;

// Unwraps a parcel in front of the stalls of the night market. It shakes until its contents jump out one by
// one, while other possible contents float around it.
class GachaMomentUIHub final : public BaseRoomUIController {
 public:
  static constexpr const char* UIKey = "gachaMoment";
  static void Describe(Type<GachaMomentUIHub>& type);
  static void Show(const std::string& productID);  // shows the rewards of the GachaPurchaseController

  void PurchaseButtonPressed();  // buys another one
  void SkipButtonPressed();

  void OnEnter(int32_t direction, const std::any& param) override;
  using BaseRoomUIController::OnExit;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

 protected:
  void OnBackClicked() override;

 private:
  void OnPortalOpen();
  Routine ShowFromRewards();
  Routine PlaySnapEffect(Ref<Object> card, int32_t place, bool isLast);
  void ShowParcel();
  void PutParcelOnBarrel();
  Routine ShakeParcel();
  void OpenParcel();
  void FillShelf();
  void ClearCards();
  void TweenInUI();
  void UpdateCurrencyButton();
  bool CanBuyAnother() const;

  Routine ShowVortexFloaters();
  Routine FloatOutAndBack(Ref<Object> floater);

  Ref<Object> vortexCenter, floaterGrid, parcel;
  Ref<Widget> light;
  Ref<RewardShelf> rewardShelf;
  Ref<CurrencyButton> payButton;
  Ref<UIButton> skipButton, backButton;
  float firstTimeEnterWaitTime = 0.7f;
  int32_t maxRewardsOnDisplay = 5;
  float scrollFactor = -0.045f;
  int32_t maxFloaters = 10;
  float floaterRadius = 200, floaterPeriod = 2;
  float floaterRotateSpeed = 20;  // degrees per second
  float tweenInUITime = 0.5f;

  Offer _offer;                          // null if it does not exist any more
  std::vector<Reward> _masterLootTable;  // everything that the parcel may contain
  std::vector<RoutineHandle> _snaps;
  RoutineHandle _reveal, _shaking;
  LastingWidgetEffect _rays;  // behind the rewards
  Ref<UITopBarHub> _topbarHub;
  Vec3 _backButtonDefaultPos = Vec3(0);  // beside the button for another parcel
  int32_t _numFloaters = 0;
  bool _portalOpen = false, _isFirstReveal = true;
  Listening _heard;
};
