#pragma once

#include "engine/drawing/StillPicture.h"

// For a camera that paints the world. What stands still is kept in the sun and once more in the shade, so
// that the shadows of what moves can fall on it.
class StillView final : public StillPicture {
 private:
  std::optional<size_t> MarkOf(const Sight& sight, const DrawCall& call) override;
  size_t MarkOfRest() override;
  void Renew(const Sight& sight, DrawList& things) override;
  void Show(const Sight& sight) override;

  std::unique_ptr<RenderTexture> _sunlit, _shaded;
};
