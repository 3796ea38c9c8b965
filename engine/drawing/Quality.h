#pragma once

#include "json/Standard.h"

// How richly pictures are drawn. Who draws, and who drives the frames, asks for it.
struct Quality {
  int32_t samples = 4;        // for smooth edges; 0 for none
  int32_t verticalSyncs = 1;  // pictures of the screen that one frame lasts; 0: no waiting
  int32_t frameRate = 60;
  int32_t shaderDetail = std::numeric_limits<int32_t>::max();  // see "#pragma detail" in Shader.h
  int32_t bonesPerVertex = 4;                                  // 1 to 4: those that weigh most
  int32_t pixelLights = 8;                                     // the nearest lamps; the sun always shines
  int32_t droppedMips = 0;  // the finest steps of every texture that has such steps
  bool anisotropic = true;
  bool filtersEdges = false;  // of a view of the world that was drawn without samples

  static const Quality& Now();
  static void Set(const Quality& quality);

  bool operator==(const Quality&) const = default;
};
