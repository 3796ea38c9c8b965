#pragma once

#include "game/store/StoreOffer.h"

class Label;
class StoreCardHub;

// The part of a tab whose offers are drawn at random for the player. They change every few hours, or at once
// for a price.
class RefreshSectionStoreManager final : public Component {
 public:
  static void Describe(Type<RefreshSectionStoreManager>& type);

  void Setup(StoreProductType storeProductType);
  void AddCard(const Offer& offer);  // while there is room
  void Clear();
  void Teardown();

  void OnRefreshClicked();
  void OnFrame() override;

 private:
  std::vector<Ref<StoreCardHub>> Cards;
  Ref<Label> CoolDownTimer;

  bool _isSetUp = false;
  StoreProductType _storeProductType = StoreProductType::None;
};
