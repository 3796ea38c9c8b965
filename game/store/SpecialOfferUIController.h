#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class StoreTabHub;

// The player's offers for a limited time. It closes by itself when none is left.
class SpecialOfferUIController final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "skyholm.specialOfferPopup";
  static void Describe(Type<SpecialOfferUIController>& type);
  static void Show(PopupImportance importance, const std::string& uiGroupIdentifier = "");

  void OnBackClicked();
  void OnBack() override { OnBackClicked(); }
  void Setup(const PopupData& data, bool permanent) override;
  void Teardown() override;

 private:
  void UpdateTimer();

  Ref<StoreTabHub> tab;
  Ref<Label> timerLabel;
  int32_t _updateTask = -1;
  size_t _shownPurchases = 0;
};
