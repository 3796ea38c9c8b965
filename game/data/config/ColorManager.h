#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/config/ColorConfig.h"

// The colors of combat texts, bars and screens.
class ColorManager : public Tracked {
 public:
  void Setup(const DataLoader& load);
  void Teardown() { _colors.clear(); }

  // Ignores the case of the name. Null if there is no such color, which is also logged as a warning.
  std::shared_ptr<const ColorConfig> GetColorByName(const std::string& name) const;

 private:
  void OnFileLoaded(const DataFile& file);

  std::map<std::string, std::shared_ptr<const ColorConfig>> _colors;  // by the name in lower case
};
