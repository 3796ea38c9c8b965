#include "game/ui/kit/badges/BadgeInputFactory.h"

#include "game/cellar/LoggingManager.h"

namespace {

struct ZeroBadgeInput final : BadgeInput {};
struct ObsoleteCardsBadgeInput final : BadgeInput {};

const Json::Registered<ZeroBadgeInput> zero;
const Json::Registered<ObsoleteCardsBadgeInput> obsoleteCards;

}  // namespace

std::unique_ptr<BadgeInput> BadgeInputFactory::CreateBadgeInput(
    const BadgeDefinition::Input& inputDefinition) {
  const std::string name = inputDefinition.type + "BadgeInput";
  std::unique_ptr<BadgeInput> input = Json::Create<BadgeInput>(name);
  if (!input) {
    LoggingManager::LogWarning("There is no badge input " + inputDefinition.type);
    return std::make_unique<BadgeInput>();
  }
  DataReading reading;
  Json::TypeInfo::Find(name)->Read(dynamic_cast<void*>(input.get()), inputDefinition.args, reading);
  return input;
}
