#pragma once

#include "engine/base/Bounds.h"
#include "engine/drawing/Image.h"
#include "engine/toolkit/Area.h"

class Panel;
class Shader;
class Texture;
class WidgetBatch;

// The point of a widget that is at its object's place.
JSON_ENUM(PivotPoint, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

struct WidgetSize {
  int32_t width = 100, height = 100;
  bool operator==(const WidgetSize&) const = default;
};

template <>
struct Json::FieldOf<WidgetSize> : Json::PlainField<WidgetSize> {
  static void Read(WidgetSize& field, const Value& value, Reading& reading);
  static Value Write(WidgetSize field) { return Value::Array({field.width, field.height}); }
};

// What a widget draws, in its own units: four corners for each quad, drawn as 0-1-2 and 2-3-0.
struct Geometry {
  std::vector<Vec3> positions;
  std::vector<Vec2> uvs;
  std::vector<Color32> colors;

  void Add(Vec3 position, Vec2 uv, Color32 color);
  void AddQuad(const Rect& where, const Rect& uv, Color32 color);
  void Clear();
};

// Something flat with a size, drawn by the nearest panel above it. A plain Widget draws nothing, and only
// holds others. Within a panel, a higher depth is in front. At the same depth, what comes later in the tree
// is in front.
class Widget : public Area {
 public:
  static void Describe(Type<Widget>& type);

  int32_t Width() const { return _size.width; }
  int32_t Height() const { return _size.height; }
  void SetWidth(int32_t width) { SetSize(width, _size.height); }
  void SetHeight(int32_t height) { SetSize(_size.width, height); }
  virtual void SetSize(int32_t width, int32_t height);

  PivotPoint Pivot() const { return _pivot; }
  void SetPivot(PivotPoint pivot);     // the rectangle stays, the object moves
  void SetRawPivot(PivotPoint pivot);  // the object stays, the rectangle moves
  Vec2 PivotOffset() const;            // 0 to 1 from the bottom left

  int32_t Depth() const { return _depth; }
  void SetDepth(int32_t depth);

  Color Tint() const { return _color; }
  void SetTint(Color color);
  float Alpha() const override { return _color.a; }
  void SetAlpha(float alpha) override;

  // The part of the rectangle that is drawn: left, bottom, right and top from 0 to 1.
  Vec4 DrawRegion() const { return _drawRegion; }
  virtual void SetDrawRegion(Vec4 region);
  Rect DrawRect() const;
  Rect LocalRect() const override;

  // Whether the box collider on the object takes the widget's size whenever that changes. A collider without
  // a size of its own always does.
  bool FitsCollider() const { return _fitCollider; }
  void SetFitsCollider(bool fits);
  void ResizeCollider();

  // Called after each change of the size.
  Action<> onResized;

  // --- drawing
  virtual Ref<Shader> UsedShader() const;
  virtual void SetShader(Ref<Shader> shader);
  virtual Ref<Texture> MainTexture() const { return nullptr; }
  virtual bool DrawnGray() const { return false; }
  virtual void Fill(Geometry&) {}
  virtual void CameToRest() {}  // it has moved on the screen, and then stood still for a frame
  // Fill will be called again before the next picture.
  void MarkChanged();
  // The same, and the panel also groups its widgets into draw calls anew.
  void Invalidate();

  Ref<Panel> DrawingPanel() const;
  void LeavePanel();  // until the next picture
  // The draw call that shows the widget; null until it was drawn. From now on it holds only this widget: one
  // queue later is directly in front of it, and one queue earlier is directly behind it.
  Ref<WidgetBatch> Batch();
  int32_t Order() const { return _order; }  // within its panel
  // The queue directly in front of the widget, even if that draws nothing. This call also splits the panel's
  // draw calls there, from the next picture on at the latest.
  int32_t QueueInFront();

  // Adds to the depth of all panels at and below an object, or of all widgets where there is no panel.
  static void AddDepth(Object& object, int32_t depth);
  // The box around all widgets at and below an object, in the space of another one.
  static Bounds BoundsOf(const Object& object, const Object& in, bool inactiveToo = false);

  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 protected:
  void Fit(const Rect& inParent) override;

 private:
  friend class Panel;
  void SpreadAlpha();

  WidgetSize _size;
  PivotPoint _pivot = PivotPoint::Center;
  int32_t _depth = 0;
  Color _color;
  float _aspect = 0;  // width divided by height, kept when one of them changes; 0 leaves both free
  Vec4 _drawRegion{0, 0, 1, 1};
  bool _fitCollider = false;
  Ref<Shader> _shader;

  // Set by its panel.
  Panel* _panel = nullptr;
  int32_t _order = 0;
  int32_t _batch = -1;
  bool _changed = true;    // Fill is due
  bool _apart = false;     // in a draw call of its own
  bool _parts = false;     // later widgets are drawn later, so that something fits in between
  int32_t _drawnUpTo = 0;  // how many draw calls its panel makes up to here
  bool _inside = true;     // of the panel's clipping
  uint32_t _moves = 0;
  enum class Motion : uint8_t { None, LastFrame, ThisFrame } _motion = Motion::None;
  float _alphaAbove = 1;  // of the widgets between it and the panel
  Mat4 _toPanel = Mat4(1);
  Rect _covers;  // in the panel
  Geometry _geometry;
  const Texture* _batchTexture = nullptr;
  const Shader* _batchShader = nullptr;
};
