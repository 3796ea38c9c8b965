#pragma once

#include "engine/objects/References.h"

class Grid;

// Lines of a pop-up that show changes: a name, the old value, the new value, and an optional note.
class StatChangeRows final : public Component {
 public:
  static void Describe(Type<StatChangeRows>& type);

  void Add(const std::string& name, const std::string& before, const std::string& after,
           const std::string& note = "");

 private:
  Ref<Object> row;  // copied for each line; has the children "Name", "Before", "After" and "Note"
  Ref<Grid> grid;
};
