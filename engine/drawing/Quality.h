#pragma once

#include "json/Standard.h"

// How detailed pictures are. The drawing code and the main loop read this.
struct Quality {
  int32_t samples = 4;        // for smooth edges; 0 for none
  int32_t verticalSyncs = 1;  // refreshes of the screen for each frame; 0: no waiting
  int32_t frameRate = 60;
  int32_t shaderDetail = std::numeric_limits<int32_t>::max();  // see "#pragma detail" in Shader.h
  int32_t bonesPerVertex = 4;                                  // 1 to 4; those with the largest weights
  int32_t pixelLights = 8;                                     // the nearest lamps; the sun always shines
  int32_t droppedMips = 0;  // the largest mip levels of all textures that have them
  bool anisotropic = true;
  bool filtersEdges = false;  // smooths a view of the world that was drawn without samples

  static const Quality& Now();
  static void Set(const Quality& quality);

  bool operator==(const Quality&) const = default;
};
