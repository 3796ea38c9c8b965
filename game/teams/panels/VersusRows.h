#pragma once

#include "engine/objects/Object.h"

class CharacterInstance;
class Grid;
class Label;
class MoveIcon;
class ScrollView;
class Widget;

// An icon and a line of text. If they are about one hero, that hero is shown, too.
class VersusRow final : public Component {
 public:
  static void Describe(Type<VersusRow>& type);

  void Show(const std::string& icon, const std::string& text, const CharacterInstance* hero);

 private:
  Ref<MoveIcon> icon1;
  Ref<Widget> icon2;
  Ref<Label> label;
};

// A scrolling list of such rows, with a text for when it is empty.
class VersusRows final : public Component {
 public:
  static void Describe(Type<VersusRows>& type);

  struct Entry {
    std::string icon, text;
    const CharacterInstance* hero = nullptr;
  };
  void Show(const std::vector<Entry>& entries);

 private:
  Ref<VersusRow> rowTemplate;
  Ref<Grid> rowGrid;
  Ref<ScrollView> scrollView;
  Ref<Label> emptyLabel;  // optional
};
