#pragma once

#include "engine/objects/Object.h"
#include "game/teams/TeamScreens.h"

class HeroPickerItemController;
class Widget;
struct VersusScreenParams;

// The places of the team before a battle, the leader's first. The next place to fill shines.
class VersusSlots final : public Component {
 public:
  static void Describe(Type<VersusSlots>& type);

  Action<const std::string&> onTapped;  // with the hero's id

  void ShowSuperteam(const TeamScreens::Slots& team, const VersusScreenParams& battle);
  std::vector<Ref<HeroPickerItemController>> Cards() const;  // null for an empty place

 private:
  void ShowHero(size_t slot, CharacterInstance& hero, const VersusScreenParams& battle);

  std::vector<Ref<Widget>> playerIconNodes;
  std::vector<Ref<Object>> playerIconHighlithedNodes;
};
