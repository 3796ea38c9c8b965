#pragma once

#include "engine/objects/References.h"

class Grid;

// Lines of a pop-up that say what has changed: a name, what it was, what it is, and perhaps a note.
class StatChangeRows final : public Component {
 public:
  static void Describe(Type<StatChangeRows>& type);

  void Add(const std::string& name, const std::string& before, const std::string& after,
           const std::string& note = "");

 private:
  Ref<Object> row;  // a copy of it for each line, with the children "Name", "Before", "After" and "Note"
  Ref<Grid> grid;
};
