#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Component.h"

// The latest elements, from the oldest to the newest. If it is full, a new element replaces the oldest one.
template <class T>
class CircularArray {
 public:
  explicit CircularArray(size_t capacity = 1) : _buffer(capacity) {}

  size_t Count() const { return _count; }
  const T& operator[](size_t index) const { return _buffer[(_head + index) % _buffer.size()]; }
  void Clear() { _head = _count = 0; }
  void Add(const T& element) {
    _buffer[(_head + _count) % _buffer.size()] = element;
    _count < _buffer.size() ? ++_count : ++_head;
  }

 private:
  std::vector<T> _buffer;
  size_t _head = 0, _count = 0;
};

// A ribbon behind something that moves, with one segment per frame. It is drawn between two objects, such as
// the base and the tip of a blade, or else across the path of its own object, facing the camera.
//
//   {"class": "TrailStrip", "pointsToSample": 8, "trailWidth": 0.3, "taper": 1,
//    "trailMaterial": "Materials/Trail", "colorStops": ["#FFC65C", "#FFC65C00"]}
class TrailStrip final : public Component {
 public:
  static void Describe(Type<TrailStrip>& type);

  int32_t pointsToSample = 50;
  Ref<Object> attachmentStart, attachmentEnd;
  float trailWidth = 0.5f;        // used without attachments
  std::vector<Color> colorStops;  // from the newest end to the oldest
  float taper = 0;                // 1: the oldest end is a point
  Ref<Material> trailMaterial;
  float uvScale = 1;  // per segment

  void Dye(Color dye);

  void OnSwitchedOn() override;
  void OnLateFrame() override;

 private:
  struct TrailSegment {
    Vec3 startPosition, endPosition;
  };

  TrailSegment AcrossTheWay();
  Color ColorAt(float age) const;
  void GenerateMesh();

  CircularArray<TrailSegment> _segments;
  std::optional<Vec3> _lastPosition;
  Mesh _mesh;
};
