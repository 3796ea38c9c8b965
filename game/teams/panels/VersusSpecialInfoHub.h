#pragma once

#include "engine/objects/Object.h"
#include "game/teams/VersusUIController.h"

class VersusRows;

// The rules of a battle, and whether the team follows them.
class VersusSpecialInfoHub final : public Component {
 public:
  static void Describe(Type<VersusSpecialInfoHub>& type);

  void UpdateSpecialInfo(const std::vector<VersusUIController::Rule>& rules);

 private:
  Ref<VersusRows> rows;
};
