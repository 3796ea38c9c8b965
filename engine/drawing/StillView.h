#pragma once

#include "engine/drawing/StillPicture.h"

// For a camera that draws the world. Things that stand still are kept in two pictures, one in the sun and one
// in the shade, so that the shadows of moving things can fall on them.
class StillView final : public StillPicture {
 private:
  std::optional<size_t> MarkOf(const Sight& sight, const DrawCall& call) override;
  size_t MarkOfRest() override;
  void Renew(const Sight& sight, DrawList& things) override;
  void Show(const Sight& sight) override;

  std::unique_ptr<RenderTexture> _sunlit, _shaded;
};
