#pragma once

#include "engine/objects/References.h"

class CharacterInstance;
class Label;
class Panel;
class Widget;

// A small panel about one hero, for screens that have no room for more.
class HeroPopupUIController final : public Component {
 public:
  struct StatPair {
    Ref<Label> statLabel, statValue;
    static void Describe(Type<StatPair>& type);
  };
  static void Describe(Type<HeroPopupUIController>& type);

  void Setup(const CharacterInstance& hero);
  void HideDetails() { Start(CloseDisplay()); }

 private:
  Routine CloseDisplay();

  Ref<Label> characterNameLabel, characterSubnameLabel;
  Ref<Widget> characterImageContainer;
  Ref<Panel> MainPanel;
  std::vector<StatPair> labelPairs;
};
