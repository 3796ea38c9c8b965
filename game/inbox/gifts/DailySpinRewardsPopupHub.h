#pragma once

#include "game/data/records/Currency.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class CurrencyButton;
class RewardShelf;
class Widget;
struct Reward;

// The reward from the lucky wheel, with a button for another turn.
class DailySpinRewardsPopupHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "rewards.ui.dailyspin";
  static void Describe(Type<DailySpinRewardsPopupHub>& type);

  static void ShowFromRewards(const Reward& reward, Action<> spinAgain, Action<> onClose);

  void Setup(const PopupData& data, bool permanent) override;
  void SpinButtonClick();
  void CloseButtonClick();
  void OnBack() override { CloseButtonClick(); }
  void OnFrame() override;

 private:
  void ShowPrice();
  Routine Appear();

  Ref<Widget> window;
  Ref<CurrencyButton> scanButton;
  Ref<RewardShelf> shelf;
  Action<> _spinAgain, _onClose;
  std::vector<Currency> _price;  // of another turn, as far as it is known
};
