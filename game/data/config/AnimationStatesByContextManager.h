#pragma once

#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

// Which animations a character needs where it is shown: in the hub, in a cutscene.
class AnimationStatesByContextManager : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  void Teardown() { _animationStatesByContext.clear(); }
  bool IsLoaded() const { return _isLoaded; }

  // Nothing, and a warning, for a context that is not there.
  std::vector<std::string> GetStatesFor(const std::string& context) const;

 private:
  void OnFileLoaded(const Json::Value& root);

  Json::OrderedMap<std::vector<std::string>> _animationStatesByContext;
  bool _isLoaded = false;
};
