#pragma once

#include "engine/base/Action.h"
#include "engine/content/Asset.h"

// A loaded data file. If there is no file of that name, it has no asset.
struct DataFile {
  const TextAsset& Contents() const {
    if (!asset) throw std::runtime_error("there is no such file");
    return *asset;
  }

  std::string path;
  std::string name;
  Ref<TextAsset> asset;
};

// Loads files for records, tables and configurations: from the data asset manager in the game, from a few
// lines of text in a test. It calls back once, immediately or in a later frame. If the download fails, it
// never calls back; the player is told, and the game restarts.
using DataLoader = std::function<void(const std::string& name, Action<const DataFile&> loaded)>;
