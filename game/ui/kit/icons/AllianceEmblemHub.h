#pragma once

#include "game/ui/kit/icons/AllianceEmblemData.h"
#include "game/ui/kit/icons/SmartUITexture.h"

// Shows the symbol of an emblem, as large as the widget that contains it.
class AllianceEmblemHub final : public Component {
 public:
  static void Describe(Type<AllianceEmblemHub>& type);

  Ref<SmartUITexture> Icon;

  void Setup(const AllianceEmblemData& emblem, const Widget& container);  // may replace another emblem
};
