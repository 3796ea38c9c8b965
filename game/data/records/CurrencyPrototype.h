#pragma once

#include "game/data/records/Prototype.h"

class CharacterAttributeIndex;

// Something that the player counts and spends.
class CurrencyPrototype : public Prototype {
 public:
  std::string TypeName;
  SpriteId SpriteName;
  TextId DisplayName;
  TextId Description;
  AssetId DooberName;
  bool AlwaysShowInBattlePreview = false;
  AtLeast<0> InitialAmount;
  AtLeast<-1, int64_t> CanBePurchasedStartTime;  // in server time; both -1: always
  AtLeast<-1, int64_t> CanBePurchasedEndTime;

  const SpriteId& LargeSpriteName() const { return SpriteName; }

  // The record of the currency with this name, or null.
  static std::shared_ptr<const CurrencyPrototype> GetCurrency(const CharacterAttributeIndex& cache,
                                                              const ProtoDBManager& protoDB,
                                                              std::string_view type);
  static void Describe(Type<CurrencyPrototype>& type);
};
