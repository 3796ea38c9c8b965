#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

class Camera;

// What shaders read of the camera; laid out as they declare it.
struct CameraBlock {
  Mat4 view = Mat4(1), projection = Mat4(1), viewProjection = Mat4(1);
  Vec4 position, screen, time;
};

// What shaders read of the light that falls on a layer.
struct LightBlock {
  static constexpr int32_t Points = 4;
  Vec4 ambientSky, ambientGround;
  Vec4 sunDirection, sunColor, rimColor;
  Vec4 fogColor, fogRange;
  std::array<Vec4, Points> pointPosition{}, pointColor{};

  bool operator==(const LightBlock&) const = default;
};

// Where something drawn among widgets belongs: in a queue beside theirs, unless its material names one of
// them, and within the part of the picture that they are cut to, in pixels.
struct ScreenPlace {
  std::optional<int32_t> queue;
  std::optional<Rect> window;
};

// One part of a mesh, to be drawn once.
struct DrawCall {
  const Mesh* mesh = nullptr;
  int32_t part = 0;
  const Material* material = nullptr;
  const Properties* block = nullptr;  // may be null
  Mat4 place = Mat4(1);
  std::span<const Vec4> bones;  // three rows for each
  int32_t layer = 0;
  bool ignoresDepth = false;  // drawn over whatever stands there
  bool marksStencil = false;
  ScreenPlace onScreen;
  float distance = 0;  // from the camera, to sort by
};

// What one camera is about to draw.
class DrawList {
 public:
  void Add(const DrawCall& call) { _calls.push_back(call); }
  size_t Size() const { return _calls.size(); }
  size_t Triangles() const;
  void Place(size_t first, const ScreenPlace& place);  // for all calls from there on
  void MarkStencil();                                  // what is solid writes the "_Stencil" of its material
  void Clear() { _calls.clear(); }
  void MoveTo(DrawList& other, const std::function<bool(const DrawCall&)>& goes);  // before it is sorted

  // Solid things (queue below 2500) by queue, then from small to large, so that the ground is not painted
  // where something stands on it, then by material; the others by queue, then from back to front, then as
  // they were added.
  void Sort();
  // Draws everything. A replacement stands for every shader, or only for those with the same value of a tag;
  // the others are then left out. Behind the last figure among widgets the caller may do something more.
  void Run(const Mat4& worldToView, const std::function<LightBlock(int32_t layer)>& lights,
           const Ref<Shader>& replacement = nullptr, const std::string& tag = "",
           const std::function<void()>& afterFigures = nullptr) const;

  static constexpr int32_t FirstSorted = 2500;
  static constexpr int32_t Unplaced = 3000;  // up to here a queue says nothing about a place among widgets

 private:
  struct Key {
    uint64_t order;
    uint32_t call;
    auto operator<=>(const Key&) const = default;
  };
  size_t CountEqual(size_t first) const;

  std::vector<DrawCall> _calls;
  std::vector<Key> _order;
};

// Something that cameras may see. It is asked each time that a camera draws, so that it shows where it is
// now.
class Drawable {
 public:
  Drawable() = default;
  Drawable(const Drawable&) = delete;
  virtual ~Drawable() { SetShown(false); }
  void SetShown(bool shown);
  bool Shown() const { return _place >= 0; }

  virtual void Collect(const Camera& camera, DrawList& list) = 0;

  // Asks all, in the order in which they were shown. Some may come and go meanwhile.
  static void CollectAll(const Camera& camera, DrawList& list);

 private:
  static void CloseHoles();

  int32_t _place = -1;  // in the list of all
};
