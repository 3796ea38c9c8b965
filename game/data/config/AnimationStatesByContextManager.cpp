#include "game/data/config/AnimationStatesByContextManager.h"

#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/data/config/ConfigFile.h"
#include "json/Converter.h"

void AnimationStatesByContextManager::ReloadData(const DataLoader& load) {
  LoadConfigFile(load, Files::animationStatesByContextFile,
                 {this, &AnimationStatesByContextManager::OnFileLoaded});
}

void AnimationStatesByContextManager::OnFileLoaded(const Json::Value& root) {
  if (root.IsNull()) return;
  _animationStatesByContext.clear();
  for (const auto [context, states] : root.Members()) {
    if (states.IsArray()) _animationStatesByContext[context] = Json::Converter::AsStringList(states);
  }
  _isLoaded = true;
}

std::vector<std::string> AnimationStatesByContextManager::GetStatesFor(const std::string& context) const {
  const auto states = _animationStatesByContext.find(context);
  if (states != _animationStatesByContext.end()) return states->second;
  LoggingManager::LogWarning("No animationState context named " + context + " was found");
  return {};
}
