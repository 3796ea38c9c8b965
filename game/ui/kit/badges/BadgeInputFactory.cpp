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
  std::unique_ptr<BadgeInput> input = Json::Create<BadgeInput>(inputDefinition.type + "BadgeInput");
  if (!input) {
    LoggingManager::LogWarning("There is no badge input " + inputDefinition.type);
    return std::make_unique<BadgeInput>();
  }
  input->SetArgs(inputDefinition.args);
  return input;
}
