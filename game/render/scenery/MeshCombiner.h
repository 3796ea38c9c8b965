#pragma once

#include "engine/objects/Routine.h"
#include "game/render/scenery/SpaceTree.h"

class ImmediateModeRendering;

// Merges the many still meshes of a loaded scene into few, which cost fewer calls to draw. What is merged
// looks as it did: it has one material, and casts shadows or does not, as its parts did.
class MeshCombiner {
 public:
  enum MeshCombinerOption {
    None = 0,
    OnlyStaticMeshes = 1,  // those that have the tag, and what stands below them; else all
    DestroyOldMeshes = 2,  // else they are only switched off
    CombineNearObjects =
        4,  // only what stands near each other, so that what is behind the camera is left out
  };

  // Yields its progress, from 0 to 1, and a pause after each thirtieth of a second.
  static Routine Combine(int32_t options, std::string staticMeshTag);

  // --- nobody asks this yet
  // The cells as lines over the ground, each as high as the cuts that led to it, in a batch of lines that is
  // open.
  template <class T>
  static void DrawQuadTree(const Quadtree<T>& tree, ImmediateModeRendering& lines) {
    tree.ForeachCell([&](const Rect& cell, int32_t depth) { DrawCell(cell, depth, lines); });
  }

 private:
  static void DrawCell(const Rect& cell, int32_t depth, ImmediateModeRendering& lines);
};
