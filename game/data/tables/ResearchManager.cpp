#include "game/data/tables/ResearchManager.h"

void ResearchManager::Load(const Json::Value&) {}

int32_t ResearchManager::GetResearchLevel(std::string_view) const {
  return 0;
}
