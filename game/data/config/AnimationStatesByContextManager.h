#pragma once

#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

// Which animations a character needs in each context, such as the hub or a cutscene.
class AnimationStatesByContextManager : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  void Teardown() { _animationStatesByContext.clear(); }
  bool IsLoaded() const { return _isLoaded; }

  // Empty for an unknown context, which is also logged as a warning.
  std::vector<std::string> GetStatesFor(const std::string& context) const;

 private:
  void OnFileLoaded(const Json::Value& root);

  Json::OrderedMap<std::vector<std::string>> _animationStatesByContext;
  bool _isLoaded = false;
};
