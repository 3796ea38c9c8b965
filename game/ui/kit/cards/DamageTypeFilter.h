#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/BattleWords.h"

class Sprite;

// Three buttons that narrow a list of heroes down to one class. The chosen one, pressed again, lets all in.
class DamageTypeFilter final : public Component {
 public:
  using DamageType = BattleWords::DamageType;
  static void Describe(Type<DamageTypeFilter>& type);

  Action<> onChanged;

  bool Admits(DamageType type) const { return _damageType == DamageType::Unset || type == _damageType; }
  DamageType Chosen() const { return _damageType; }
  void setDamageType(DamageType value);

  void OnDamageTypeA() { setDamageType(DamageType::DamageTypeA); }
  void OnDamageTypeB() { setDamageType(DamageType::DamageTypeB); }
  void OnDamageTypeC() { setDamageType(DamageType::DamageTypeC); }

  void OnCreated() override { UpdateAffinityToggles(); }

 private:
  void UpdateAffinityToggles();

  // In the order of the types: the mark of the chosen one, and what is painted in the type's color.
  std::vector<Ref<Sprite>> AffinityToggle, AffinityToggleIcon;
  DamageType _damageType = DamageType::Unset;
};
