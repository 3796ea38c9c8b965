#pragma once

#include "game/store/StoreOffer.h"

class StoreCardHub;

// A column of cards.
class StoreCellContainer final : public Component {
 public:
  static void Describe(Type<StoreCellContainer>& type);

  bool AddCard(const Offer& offer);  // false when it is full
  void Teardown();
  int32_t Available() const { return static_cast<int32_t>(cards.size()) - _count; }

 private:
  std::vector<Ref<StoreCardHub>> cards;
  int32_t _count = 0;  // how many are used; the others are hidden
};

// Arranges offers in columns, with one large card for a featured offer, or several small ones.
class StoreCellManager final : public Component {
 public:
  static void Describe(Type<StoreCellManager>& type);

  void AddCard(Object& parent, const Offer& offer);
  void Clear();
  int32_t NumContainers() const { return static_cast<int32_t>(_containers.size()); }

 private:
  Ref<StoreCellContainer> featuredTemplate, regularTemplate;
  std::vector<Ref<StoreCellContainer>> _containers;
  bool _lastCardWasFeatured = true;
};
