#pragma once

#include "game/ui/kit/icons/AllianceEmblemData.h"
#include "game/ui/kit/icons/SmartUITexture.h"

// Shows the symbol of an emblem, as large as the widget in which it stands.
class AllianceEmblemHub final : public Component {
 public:
  static void Describe(Type<AllianceEmblemHub>& type);

  Ref<SmartUITexture> Icon;

  void Setup(const AllianceEmblemData& emblem, const Widget& container);  // also in place of another one
};
