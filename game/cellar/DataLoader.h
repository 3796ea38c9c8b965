#pragma once

#include "engine/base/Action.h"
#include "engine/content/Asset.h"

// A data file as it arrived; without an asset if there is none of that name.
struct DataFile {
  const TextAsset& Contents() const {
    if (!asset) throw std::runtime_error("there is no such file");
    return *asset;
  }

  std::string path;
  std::string name;
  Ref<TextAsset> asset;
};

// Where records, tables and configurations get their files: the data asset manager in the game, a few lines
// of text in a test. It answers once, at once or in a later frame; when the download breaks, never: the
// player is told, and the game begins anew.
using DataLoader = std::function<void(const std::string& name, Action<const DataFile&> loaded)>;
