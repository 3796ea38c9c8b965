#pragma once

#include "engine/objects/Routine.h"
#include "game/render/scenery/SpaceTree.h"

class ImmediateModeRendering;

// Merges the many static meshes of a loaded scene into a few, which need fewer draw calls. The scene looks
// the same: only meshes with the same material and the same shadow setting are merged.
class MeshCombiner {
 public:
  enum MeshCombinerOption {
    None = 0,
    OnlyStaticMeshes = 1,    // only those with the tag, and everything below them
    DestroyOldMeshes = 2,    // otherwise they are only switched off
    CombineNearObjects = 4,  // only merges neighbors, so that those behind the camera can be skipped
  };

  // Yields its progress, from 0 to 1, and pauses after each thirtieth of a second.
  static Routine Combine(int32_t options, std::string staticMeshTag);

  // --- used only by tests so far
  // Draws the cells as lines above the ground, higher for each split that led to them. `lines` must have an
  // open batch of lines.
  template <class T>
  static void DrawQuadTree(const Quadtree<T>& tree, ImmediateModeRendering& lines) {
    tree.ForeachCell([&](const Rect& cell, int32_t depth) { DrawCell(cell, depth, lines); });
  }

 private:
  static void DrawCell(const Rect& cell, int32_t depth, ImmediateModeRendering& lines);
};
