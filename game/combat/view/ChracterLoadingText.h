#pragma once

#include "engine/objects/Layout.h"

// For the placeholder of a figure that is being loaded. If that takes long, a label floats over it.
class ChracterLoadingText final : public Component {
 public:
  static void Describe(Type<ChracterLoadingText>& type);

  Ref<Template> UILoadingPrefab;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  std::optional<int32_t> _floaterID;
  Ref<Object> _text;
  double _began = 0;
};
