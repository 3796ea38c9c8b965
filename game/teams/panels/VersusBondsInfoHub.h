#pragma once

#include "engine/objects/Object.h"
#include "game/profile/BondManager.h"

class Label;
class MoveIcon;
class Widget;

// Two places of a team, and the bond between the heroes in them.
class VersusBondTemplate final : public Component {
 public:
  static void Describe(Type<VersusBondTemplate>& type);

  void Show(const BondManager::Pair& pair);

 private:
  void Write(const std::string& title, const std::string& description, bool counts);

  Ref<Widget> icon1, icon2;
  Ref<MoveIcon> bondIcon;
  Ref<Label> bondTitle, bondDescription;
};

// The bonds of a team, with a row for every pair of places.
class VersusBondsInfoHub final : public Component {
 public:
  static void Describe(Type<VersusBondsInfoHub>& type);

  bool UpdateBonds(const BondManager::Team& team);  // returns whether a bond is active

 private:
  std::vector<Ref<VersusBondTemplate>> templateList;
};
