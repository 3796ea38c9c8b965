#pragma once

#include "engine/base/Tracked.h"

// Something that is loaded by name, and shared by everybody who uses it.
class Asset : public Tracked {
 public:
  const std::string& Name() const { return _name; }  // the last part of the path it was loaded by
  void SetName(std::string name) { _name = std::move(name); }

 private:
  std::string _name;
};

class TextAsset final : public Asset {
 public:
  explicit TextAsset(std::string bytes) : _bytes(std::make_shared<const std::string>(std::move(bytes))) {}
  const std::string& Text() const { return *_bytes; }
  // Shared, so that a document can still be read in place when the asset is gone.
  const std::shared_ptr<const std::string>& Bytes() const { return _bytes; }

 private:
  std::shared_ptr<const std::string> _bytes;
};
