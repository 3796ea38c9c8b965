#pragma once

#include "engine/base/Action.h"
#include "engine/objects/Object.h"

class Grid;
class ScrollView;

// A list of names as buttons, for developers' tools. "battle_1_8" is shown as "battle 1 8".
class Choices final : public Component {
 public:
  static void Describe(Type<Choices>& type);

  static std::string Readable(std::string name);
  // The names that contain the typed text. Case and underscores do not matter.
  static std::vector<std::string> Matching(std::vector<std::string> names, const std::string& typed);
  void Fill(const std::vector<std::string>& names, const Action<const std::string&>& onChosen);

  void OnSwitchedOn() override { _startsOver = true; }
  void OnLateFrame() override;

 private:
  Ref<ScrollView> view;
  Ref<Grid> rows;
  Ref<Object> row;  // copied for each name
  bool _startsOver = true;
};
