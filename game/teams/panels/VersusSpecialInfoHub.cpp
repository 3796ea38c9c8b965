#include "game/teams/panels/VersusSpecialInfoHub.h"

#include "engine/objects/References.h"
#include "game/teams/panels/VersusRows.h"

static const Json::Registered<VersusSpecialInfoHub> registered;

void VersusSpecialInfoHub::Describe(Type<VersusSpecialInfoHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusSpecialInfoHub, rows);
}

void VersusSpecialInfoHub::UpdateSpecialInfo(const std::vector<VersusUIController::Rule>& rules) {
  std::vector<VersusRows::Entry> entries;
  for (const VersusUIController::Rule& rule : rules) entries.push_back({rule.icon, rule.text});
  rows->Show(entries);
}
