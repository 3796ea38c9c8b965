#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/drawing/RenderTexture.h"

// What a camera has drawn of the things that stand still, kept from frame to frame while it rests: without a
// graphics card this spares it most of the work. What moves is drawn over it.
class StillPicture {
 public:
  virtual ~StillPicture() = default;

  struct Sight {
    Mat4 view;  // leads to where -1 to 1 is seen
    uint32_t target;
    int32_t width, height;
    PixelFormat format;
    std::function<LightBlock(int32_t layer)> light;
    std::function<void(const RenderTexture& into, DrawList& things)> draw;  // on the camera's background
  };
  // Fills the target with what stands still, and takes that out of the list. False, and nothing is done,
  // while the camera moves or where it would spare too little.
  bool Fill(const Sight& sight, DrawList& list);

  bool IsShown() const { return _isShown; }  // by the last frame
  int32_t Changes() const { return _changes; }

 protected:
  // What a thing looks like besides its shape, as a number; none for one that is never the same.
  virtual std::optional<size_t> MarkOf(const Sight& sight, const DrawCall& call) = 0;
  virtual size_t MarkOfRest() { return 0; }  // of all else that the picture depends on
  virtual void Renew(const Sight& sight, DrawList& things) = 0;
  virtual void Show(const Sight& sight) = 0;

  static void Fit(std::unique_ptr<RenderTexture>& picture, const Sight& sight);

 private:
  static constexpr int32_t patience = 8;  // frames; what stops for a moment would cost more than it spares

  struct Seen {
    size_t mark;
    int32_t frames;  // for which it has been seen there
  };
  bool StandsStill(size_t mark);

  bool _isShown = false;
  int32_t _changes = 0;
  DrawList _things;
  std::vector<Seen> _before, _now;  // the former are sorted
  std::optional<size_t> _markOfPicture;
};

// For a camera that paints shapes and no colors.
class StillShapes final : public StillPicture {
 public:
  const RenderTexture& Picture() const { return *_picture; }

 private:
  std::optional<size_t> MarkOf(const Sight& sight, const DrawCall& call) override;
  void Renew(const Sight& sight, DrawList& things) override;
  void Show(const Sight& sight) override;

  std::unique_ptr<RenderTexture> _picture;
};
