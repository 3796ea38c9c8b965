#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/drawing/RenderTexture.h"

// Keeps a picture of the things that stand still, while the camera stands still, too. Moving things are drawn
// over it. Without a graphics card, this saves most of the work.
class StillPicture {
 public:
  virtual ~StillPicture() = default;

  struct Sight {
    Mat4 view;  // leads to clip space, where -1 to 1 is seen
    uint32_t target;
    int32_t width, height;
    PixelFormat format;
    std::function<LightBlock(int32_t layer)> light;
    std::function<void(const RenderTexture& into, DrawList& things)> draw;  // on the camera's background
  };
  // Draws the things that stand still into the target, and removes them from the list. While the camera
  // moves, or if this would save too little, it does nothing and returns false.
  bool Fill(const Sight& sight, DrawList& list);

  bool IsShown() const { return _isShown; }  // whether the last frame used it
  int32_t Changes() const { return _changes; }

 protected:
  // A number for a thing's looks, apart from its shape; none if these change all the time.
  virtual std::optional<size_t> MarkOf(const Sight& sight, const DrawCall& call) = 0;
  virtual size_t MarkOfRest() { return 0; }  // of all else that the picture depends on
  virtual void Renew(const Sight& sight, DrawList& things) = 0;
  virtual void Show(const Sight& sight) = 0;

  static void Fit(std::unique_ptr<RenderTexture>& picture, const Sight& sight);

 private:
  static constexpr int32_t patience = 8;  // frames to stand still first; a short stop would not pay off

  struct Seen {
    size_t mark;
    int32_t frames;  // for how long it has been there
  };
  bool StandsStill(size_t mark);

  bool _isShown = false;
  int32_t _changes = 0;
  DrawList _things;
  std::vector<Seen> _before, _now;  // _before is sorted
  std::optional<size_t> _markOfPicture;
};

// For a camera that draws only shapes, not colors.
class StillShapes final : public StillPicture {
 public:
  const RenderTexture& Picture() const { return *_picture; }

 private:
  std::optional<size_t> MarkOf(const Sight& sight, const DrawCall& call) override;
  void Renew(const Sight& sight, DrawList& things) override;
  void Show(const Sight& sight) override;

  std::unique_ptr<RenderTexture> _picture;
};
