#pragma once

#include "engine/objects/Object.h"

class CharacterAttributeIndex;
class Label;
class ProtoDBManager;
class Sprite;

// An amount of a currency as a reward: its icon, and a number if it is more than one.
class CurrencyRewardController final : public Component {
 public:
  static void Describe(Type<CurrencyRewardController>& type);

  void Init(const CharacterAttributeIndex& cache, const ProtoDBManager& protoDB, std::string_view currency,
            int64_t amount);

 private:
  Ref<Sprite> currencyIcon;
  Ref<Label> currencyAmount;
};
