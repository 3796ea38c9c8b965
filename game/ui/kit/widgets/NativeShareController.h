#pragma once

#include "engine/objects/Object.h"

// The button that shares a picture of the screen. If sharing is switched off, it removes itself.
class NativeShareController final : public Component {
 public:
  static void Describe(Type<NativeShareController>& type);

  void SetName(std::string name) { _name = std::move(name); }  // of what is shared, for the statistics
  const std::string& Name() const { return _name; }
  void OnShareClicked();

  void OnCreated() override;

 private:
  std::string _name;
};
