#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/BattleWords.h"

class Sprite;

// Three buttons that limit a list of heroes to one class. Pressing the chosen one again shows all of them.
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

  // In the order of the types: the marks of the chosen one, and the icons in the color of the type.
  std::vector<Ref<Sprite>> AffinityToggle, AffinityToggleIcon;
  DamageType _damageType = DamageType::Unset;
};
