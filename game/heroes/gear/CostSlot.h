#pragma once

#include "game/heroes/gear/HeroGearController.h"

class Label;
class Widget;

// One thing that an improvement takes: its picture, and how many of it there are. What is missing looks so,
// and a tap leads to where it can be found.
class CostSlot final : public Component {
 public:
  static void Describe(Type<CostSlot>& type);

  // The others are hidden, and those that are left stand in the middle of their grid.
  static void ShowFirst(const std::vector<Ref<CostSlot>>& slots, size_t count);

  void ShowMaterial(const HeroGearController::GearMaterial& material, const std::string& characterProtoID);
  void ShowTalentPoints(const std::string& characterProtoID, int32_t owned, int32_t needed);

 private:
  void ShowCount(int32_t owned, int32_t needed);
  void FindMaterial();

  Ref<Widget> Icon;
  Ref<Label> MatCount;
  Ref<Object> find;  // the sign that something is missing

  HeroGearController::GearMaterial _material;
  std::string _characterProtoID;
};
