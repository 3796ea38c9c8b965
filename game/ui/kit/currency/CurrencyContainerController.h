#pragma once

#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"

class CurrencyPrototype;
class Label;
class LongTouchTooltipInitiator;
class Table;
class TooltipHub;
struct TooltipData;

// The counter of one currency, in the top bar and on screens with rewards. It counts up or down to each new
// amount. If the currency refills, it also shows when the next one is due.
class CurrencyContainerController final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "rewards.currencyContainer";
  static void Describe(Type<CurrencyContainerController>& type);

  // The parameters of this element, passed as a shared pointer.
  struct CurrencyContainerParams {
    std::shared_ptr<const CurrencyPrototype> currencyProto;
    int64_t amount = 0;
    bool suppressAnimation = false;
    std::string characterProtoId;  // whose talent points it shows
  };

  void SetCurrencyProto(std::shared_ptr<const CurrencyPrototype> currencyProto);
  void SetAmount(int64_t amount, bool suppressAnimation) { SetAmountWithMax(amount, 0, suppressAnimation); }
  void SetAmountWithMax(int64_t amount, int64_t max, bool suppressAnimation);  // a maximum of 0 is not shown
  int64_t GetCurrencyAmount() const;                                           // what the player has now
  void OnClick();  // leads to where it is sold (store/Shortfall.cpp)

  // An estimate, so that the counter keeps its size while the digits change.
  static int32_t calcWidth(std::string_view text);

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void CountTo(int64_t amount, const std::string& suffix);
  void FitText();
  std::string RechargeText(int64_t amount) const;  // "" when nothing is due
  std::shared_ptr<const TooltipData> MakeTooltipData() const;
  void UpdateTooltip(TooltipHub& shown) const;

  float tickerUpdateTime = 1;
  int64_t approximateStepsPerUpdate = 100;
  int64_t minUpdateStep = 1, maxUpdateStep = 10;
  Ref<Widget> container, bg;
  Ref<Sprite> icon;
  Ref<Label> label, rechargeTimer;
  Ref<Table> table;
  Ref<LongTouchTooltipInitiator> tooltip;

  std::shared_ptr<const CurrencyPrototype> _currencyProto;
  std::optional<SmartUITextureIcon> _smartIcon;
  std::string _characterProtoId;
  int64_t _previousAmount = 0;
  int64_t _maxAmount = 0;
  bool _rechargableCurrency = false;
  int32_t _lastWidth = 0;  // it never shrinks
  std::string _lastText;
  bool _updated = false;  // the table has made room for it
};
