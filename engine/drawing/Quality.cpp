#include "engine/drawing/Quality.h"

#include "engine/drawing/Graphics.h"

namespace {
Quality now;
}

const Quality& Quality::Now() {
  return now;
}

void Quality::Set(const Quality& quality) {
  now = quality;
  Graphics::SetSamples(now.samples);
  Graphics::SetVerticalSync(now.verticalSyncs);
}
