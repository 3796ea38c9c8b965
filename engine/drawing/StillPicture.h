#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/drawing/RenderTexture.h"

// What a camera has drawn of the things that stand still, kept from frame to frame. A thing stands still if
// it has no bones, and its mesh, material and place are those of the frame before. A material's values are
// not looked at: this is for a camera that paints shapes and no colors.
class StillPicture {
 public:
  // Takes those things out of the list. They are returned if the picture has to be drawn anew, else null.
  DrawList* TakeFrom(DrawList& list, const Mat4& view, const RenderTexture& target);
  const RenderTexture& Picture() const { return *_picture; }

 private:
  std::unique_ptr<RenderTexture> _picture;
  DrawList _still;
  std::vector<size_t> _marksBefore, _marks;  // of all calls; those of the frame before are sorted
  std::optional<size_t> _markOfPicture;
};
