#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class Slider;
class Widget;

// Asks how many of an item go into the cart, and warns if a part of them would be wasted.
class LevelUpApplyVH final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "hero.profileV2.levelUpApply";
  static void Describe(Type<LevelUpApplyVH>& type);

  static void Show(const std::string& characterProtoId, const std::string& xpItemProtoId);

  void OnApply() { Close(); }
  void OnClear();
  void OnLeftButton() { Step(-1); }
  void OnRightButton() { Step(1); }
  void OnSliderUpdate();

  void OnBack() override;
  void Setup(const PopupData& data, bool permanent) override;
  void Teardown() override;

 private:
  struct PopupParams;

  void Step(int32_t units);
  void Choose(int32_t units);

  Ref<Label> headerLabel, appliedAmountLabel, cannotApplyLabel;
  Ref<Slider> xpSlider;
  Ref<Widget> xpItemPlaceholder;

  std::string _item;
  int32_t _before = 0, _left = 0;  // how many are in the cart when this opens, and how many are not
  int32_t _most = 0, _chosen = 0;
  int64_t _wasted = 0;  // experience that is lost if the player chooses the most
};
