#include "engine/toolkit/Widget.h"

#include "engine/drawing/WidgetBatch.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Panel.h"

static const Json::Registered<Widget> registered;

void Json::FieldOf<WidgetSize>::Read(WidgetSize& field, const Value& value, Reading& reading) {
  if (!value.IsArray() || value.Size() != 2) return reading.Problem("a size is two numbers, [width, height]");
  field = {value[0].AsInt(), value[1].AsInt()};
}

// --- geometry

void Geometry::Add(Vec3 position, Vec2 uv, Color32 color) {
  positions.push_back(position);
  uvs.push_back(uv);
  colors.push_back(color);
}

void Geometry::AddQuad(const Rect& where, const Rect& uv, Color32 color) {
  Add({where.x, where.y, 0}, {uv.x, uv.y}, color);
  Add({where.x, where.y + where.h, 0}, {uv.x, uv.y + uv.h}, color);
  Add({where.x + where.w, where.y + where.h, 0}, {uv.x + uv.w, uv.y + uv.h}, color);
  Add({where.x + where.w, where.y, 0}, {uv.x + uv.w, uv.y}, color);
}

void Geometry::Clear() {
  positions.clear();
  uvs.clear();
  colors.clear();
}

// --- the widget

void Widget::Describe(Type<Widget>& type) {
  type.Base<Area>();
  type.Field("size", &Widget::_size);
  type.Field("pivot", &Widget::_pivot);
  type.Field("depth", &Widget::_depth);
  type.Field("color", &Widget::_color);
  type.Field("aspect", &Widget::_aspect);
  type.Field("drawRegion", &Widget::_drawRegion);
  type.Field("fitCollider", &Widget::_fitCollider);
}

void Widget::OnCreated() {
  Area::OnCreated();
  if (const Ref<BoxCollider> collider = Owner().Get<BoxCollider>(); collider && collider->size == Vec3(0)) {
    _fitCollider = true;
  }
  if (_fitCollider) ResizeCollider();
}

void Widget::OnSwitchedOn() {
  _panel = nullptr;
  _batch = -1;
  MarkChanged();
  MarkResized();
  Panel::Adopt(*this);
}

void Widget::OnSwitchedOff() {
  MarkResized();
  LeavePanel();
}

void Widget::SetSize(int32_t width, int32_t height) {
  if (_aspect > 0) {
    if (width != _size.width || height == _size.height) {
      height = RoundToInt(static_cast<float>(width) / _aspect);
    } else {
      width = RoundToInt(static_cast<float>(height) * _aspect);
    }
  }
  const WidgetSize size{std::max(0, width), std::max(0, height)};
  if (size == _size) return;
  _size = size;
  MarkResized();
  MarkChanged();
  if (_fitCollider) ResizeCollider();
  onResized();
}

Vec2 Widget::PivotOffset() const {
  const int32_t point = static_cast<int32_t>(_pivot);
  return {static_cast<float>(point % 3) * 0.5f, 1 - static_cast<float>(point / 3) * 0.5f};
}

void Widget::SetRawPivot(PivotPoint pivot) {
  if (pivot == _pivot) return;
  _pivot = pivot;
  MarkResized();
  MarkChanged();
  if (_fitCollider) ResizeCollider();
}

void Widget::SetPivot(PivotPoint pivot) {
  const Vec2 before = PivotOffset();
  SetRawPivot(pivot);
  const Vec2 size(_size.width, _size.height);
  const Vec3 shift((PivotOffset() - before) * size, 0);
  Object& owner = Owner();
  owner.SetLocalPosition(owner.LocalPosition() + owner.LocalRotation() * (shift * owner.LocalScale()));
}

void Widget::SetDepth(int32_t depth) {
  if (depth == _depth) return;
  _depth = depth;
  if (_panel) _panel->Refresh();
}

void Widget::SetTint(Color color) {
  if (color == _color) return;
  const bool alphaChanged = color.a != _color.a;
  _color = color;
  MarkChanged();
  if (alphaChanged) SpreadAlpha();
}

void Widget::SetAlpha(float alpha) {
  Color color = _color;
  color.a = Clamp01(alpha);
  SetTint(color);
}

// Widgets below are drawn with this widget's alpha, too.
void Widget::SpreadAlpha() {
  if (Owner().ChildCount() == 0) return;
  if (const Ref<Panel> panel = DrawingPanel()) panel->Refresh();
}

void Widget::SetDrawRegion(Vec4 region) {
  if (region == _drawRegion) return;
  _drawRegion = region;
  MarkChanged();
  if (_fitCollider) ResizeCollider();
}

Rect Widget::LocalRect() const {
  const Vec2 size(_size.width, _size.height);
  const Vec2 low = -PivotOffset() * size;
  return {low.x, low.y, size.x, size.y};
}

Rect Widget::DrawRect() const {
  const Rect all = LocalRect();
  return {all.x + all.w * _drawRegion.x, all.y + all.h * _drawRegion.y,
          all.w * (_drawRegion.z - _drawRegion.x), all.h * (_drawRegion.w - _drawRegion.y)};
}

void Widget::Fit(const Rect& inParent) {
  Object& owner = Owner();
  const Vec3 scale = owner.LocalScale();
  const Vec2 pivot = PivotOffset();
  owner.SetLocalPosition(
      {inParent.x + inParent.w * pivot.x, inParent.y + inParent.h * pivot.y, owner.LocalPosition().z});
  if (scale.x == 0 || scale.y == 0) return;
  float width = inParent.w / scale.x, height = inParent.h / scale.y;
  if (_aspect > 0 && std::ranges::all_of(anchors.All(), &Anchor::IsSet)) {
    // It keeps its proportions, and covers everything between its anchors.
    width = std::max(width, height * _aspect);
    height = width / _aspect;
  }
  SetSize(RoundToInt(width), RoundToInt(height));
}

void Widget::SetFitsCollider(bool fits) {
  _fitCollider = fits;
  if (fits) ResizeCollider();
}

void Widget::ResizeCollider() {
  const Ref<BoxCollider> collider = Owner().Get<BoxCollider>();
  if (!collider) return;
  const Rect rect = DrawRect();
  collider->center = {rect.x + rect.w * 0.5f, rect.y + rect.h * 0.5f, 0};
  collider->size = {rect.w, rect.h, 0};
}

// --- drawing

Ref<Shader> Widget::UsedShader() const {
  static Ref<Shader> usual;
  if (!usual) usual = Shader::Find("Unlit/Transparent Colored");
  return _shader ? _shader : usual;
}

void Widget::SetShader(Ref<Shader> shader) {
  if (shader == _shader) return;
  _shader = std::move(shader);
  Invalidate();
}

void Widget::MarkChanged() {
  if (_changed) return;
  _changed = true;
  if (_panel) _panel->_changed.push_back(this);
}

void Widget::Invalidate() {
  MarkChanged();
  if (_panel) _panel->_rebatch = true;
}

Ref<Panel> Widget::DrawingPanel() const {
  if (_panel) return _panel;
  return Owner().GetInParents<Panel>();
}

void Widget::LeavePanel() {
  if (_panel) _panel->Forget(*this);
  if (On()) Panel::Adopt(*this);
}

Ref<WidgetBatch> Widget::Batch() {
  if (!_panel || _batch < 0) return nullptr;
  if (!std::exchange(_apart, true)) _panel->Rebatch();
  return _panel->_batches[_batch].drawn.get();
}

int32_t Widget::QueueInFront() {
  if (!_panel) return 0;
  if (!std::exchange(_parts, true)) _panel->_rebatch = true;
  return _panel->QueueAfter(_drawnUpTo);
}

// --- trees

void Widget::AddDepth(Object& object, int32_t depth) {
  const std::vector<Ref<Panel>> panels = object.GetAllInTree<Panel>(true);
  for (const Ref<Panel>& panel : panels) panel->SetDepth(panel->Depth() + depth);
  if (!panels.empty()) return;
  for (const Ref<Widget>& widget : object.GetAllInTree<Widget>(true))
    widget->SetDepth(widget->Depth() + depth);
}

Bounds Widget::BoundsOf(const Object& object, const Object& in, bool inactiveToo) {
  Bounds bounds;
  for (const Ref<Widget>& widget : object.GetAllInTree<Widget>(inactiveToo)) {
    if (!widget->Enabled()) continue;
    widget->Owner().LocalToWorld();  // so that it counts the next move: scroll views keep their bounds
    for (const Vec3& corner : widget->LocalCorners()) bounds.Grow(widget->Owner().Carry(corner, in));
  }
  return bounds;
}
