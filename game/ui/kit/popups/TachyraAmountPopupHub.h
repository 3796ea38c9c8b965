#pragma once

#include "game/data/records/Currency.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class CurrencyButton;
class Label;
class UIButton;

struct TachyraAmountPopupData final : IPopupData {
  std::string title, content, buttonLabel;
  Action<PopupBehaviour&> onClickButton;
  bool showXButton = true;
  int32_t maxAmount = 1;            // also the first amount that is shown
  Action<int32_t> amountUpdateFnc;  // gets the chosen amount, or 0 if there is none
  std::vector<Currency> costs;      // for one

  std::string ToString() const;
};

// Asks how often to do something, from once to maxAmount, in steps of 1 and 5.
class TachyraAmountPopupHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "popup.ui.tachyraamount";
  static constexpr int32_t doubleAmount = 5;
  static void Describe(Type<TachyraAmountPopupHub>& type);

  void Next() { Change(1); }
  void Prev() { Change(-1); }
  void DoubleNext() { Change(doubleAmount); }
  void DoublePrev() { Change(-doubleAmount); }
  void Tachyra() { Answer(_currentAmount); }
  void Cancel() { Answer(0); }
  void OnClickButton();

  void OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) override;
  void Setup(const PopupData& shown, bool permanent) override;

 private:
  void Change(int32_t by);
  void Answer(int32_t amount);
  void UpdateButtonsStates();
  void UpdatePrices();

  Ref<Label> title, content, buttonLabel, amountText;
  Ref<Object> closeButton;
  Ref<UIButton> nextButton, doubleNextButton, prevButton, doublePrevButton;
  std::vector<Ref<CurrencyButton>> costs;
  int32_t _currentAmount = 0;
  std::shared_ptr<TachyraAmountPopupData> data;
};
