#include "engine/toolkit/Panel.h"

#include "engine/base/Log.h"
#include "engine/drawing/WidgetBatch.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"

static const Json::Registered<Panel> registered;

namespace {

// There are free queues between two draw calls, for things that are drawn beside a widget. There are also
// free ones between panels, so that changes to one panel do not affect the queues of others.
constexpr int32_t FirstQueue = DrawList::Unplaced + 10;
constexpr int32_t QueuesOfDepth = 100;
constexpr int32_t QueueStep = 2;

std::vector<Panel*> panels;
std::vector<Ref<Widget>> newcomers;  // that have no panel yet
int64_t batchesFilled = 0;

bool Overlap(const Rect& a, const Rect& b) {
  return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

Rect Around(const Rect& a, const Rect& b) {
  const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.x + a.w, b.x + b.w) - x, std::max(a.y + a.h, b.y + b.h) - y};
}

Mat4 LocalPlace(const Object& object) {
  Mat4 place = glm::mat4_cast(object.LocalRotation());
  for (int axis = 0; axis < 3; ++axis) place[axis] *= object.LocalScale()[axis];
  place[3] = Vec4(object.LocalPosition(), 1);
  return place;
}

// Goes through the parents between them, which works with any scale.
Mat4 PlaceIn(const Object& object, const Object& panel) {
  if (&object == &panel) return Mat4(1);
  Mat4 place = LocalPlace(object);
  for (Ref<Object> above = object.Parent(); above && above != &panel; above = above->Parent()) {
    place = LocalPlace(*above) * place;
  }
  return place;
}

}  // namespace

void Panel::Describe(Type<Panel>& type) {
  type.Base<Area>();
  type.Field("depth", &Panel::_depth);
  type.Field("alpha", &Panel::_alpha);
  type.Field("clip", &Panel::_clip);
  type.Field("center", &Panel::_center);
  type.Field("size", &Panel::_size);
  type.Field("softness", &Panel::_softness);
}

Panel::Panel() = default;
Panel::~Panel() = default;

void Panel::OnSwitchedOn() {
  panels.push_back(this);
  _collect = true;
  // Widgets of a panel further up may belong to this one now.
  if (const Ref<Object> parent = Owner().Parent()) {
    if (const Ref<Panel> above = parent->GetInParents<Panel>()) above->Refresh();
  }
}

void Panel::OnSwitchedOff() {
  std::erase(panels, this);
  LetGo();
}

void Panel::LetGo() {
  for (Widget* widget : std::exchange(_widgets, {})) {
    widget->_panel = nullptr;
    widget->_batch = -1;
    if (widget->On()) Adopt(*widget);
  }
  _changed.clear();
  _batches.clear();
}

void Panel::SetDepth(int32_t depth) {
  _depth = depth;
}

// --- the region

void Panel::SetClip(Clipping clip) {
  _clip = clip;
  MarkResized();
  CheckInside();
}

void Panel::SetRegion(Vec2 center, Vec2 size) {
  if (center == _center && size == _size) return;
  _center = center;
  _size = size;
  MarkResized();
}

void Panel::SetClipOffset(Vec2 offset) {
  if (offset == _offset) return;
  _offset = offset;
  MarkResized();
}

Rect Panel::LocalRect() const {
  if (_size == Vec2(0)) return UIRoot::VisiblePart(Owner());
  return {_center.x + _offset.x - _size.x * 0.5f, _center.y + _offset.y - _size.y * 0.5f, _size.x, _size.y};
}

void Panel::Fit(const Rect& inParent) {
  const Vec3 position = Owner().LocalPosition();
  const Vec3 scale = Owner().LocalScale();
  if (scale.x == 0 || scale.y == 0) return;
  const Vec2 size(inParent.w / scale.x, inParent.h / scale.y);
  const Vec2 center((inParent.x - position.x) / scale.x + size.x * 0.5f,
                    (inParent.y - position.y) / scale.y + size.y * 0.5f);
  SetRegion(center - _offset, size);
}

bool Panel::Shows(Vec3 world) const {
  for (Ref<Object> object = &Owner(); object; object = object->Parent()) {
    const Ref<Panel> panel = object->Get<Panel>();
    if (!panel || !panel->Clips()) continue;
    const Vec3 local = object->ToLocal(world);
    if (!panel->LocalRect().Contains({local.x, local.y})) return false;
  }
  return true;
}

// --- the frame

const std::vector<Panel*>& Panel::All() {
  return panels;
}

int64_t Panel::BatchesFilled() {
  return batchesFilled;
}

void Panel::RefreshAll() {
  for (Panel* panel : panels) {
    panel->Refresh();
    for (Widget* widget : panel->_widgets) widget->MarkChanged();
  }
}

float Panel::TextScale(float scale) {
  for (const float step : {0.25f, 0.5f, 0.75f, 1.0f, 1.5f, 2.0f, 3.0f}) {
    if (scale < step * 1.01f) return step;
  }
  return 4;
}

void Panel::Adopt(Widget& widget) {
  newcomers.push_back(&widget);
}

void Panel::AdoptNewcomers() {
  for (const Ref<Widget>& widget : std::exchange(newcomers, {})) {
    if (!widget || !widget->On() || widget->_panel) continue;
    Ref<Panel> panel;
    Ref<Object> top;
    for (Ref<Object> object = &widget->Owner(); object && !panel; object = object->Parent()) {
      panel = object->Get<Panel>();
      if (panel && !panel->On()) panel = nullptr;
      top = object;
      if (object->Get<UICamera>()) break;
    }
    // Widgets without a panel are still shown, beneath everything else.
    if (!panel) panel = &top->Add<Panel>();
    panel->Refresh();
  }
}

void Panel::LayoutAll() {
  static int32_t sheet = Font::SheetNumber();
  static float pixelSize = UIRoot::PixelSize();
  static Rect screen = UIRoot::VisiblePart();
  const bool resized = screen != UIRoot::VisiblePart() || pixelSize != UIRoot::PixelSize();
  if (resized || sheet != Font::SheetNumber()) RefreshAll();
  if (resized) {
    for (Panel* panel : panels) panel->MarkResized();
  }
  sheet = Font::SheetNumber();
  pixelSize = UIRoot::PixelSize();
  screen = UIRoot::VisiblePart();

  Area::UpdateAllAnchors();
  AdoptNewcomers();
  std::ranges::stable_sort(panels, {}, &Panel::_depth);
  int32_t queue = FirstQueue;
  for (size_t i = 0; i < panels.size(); ++i) {
    panels[i]->_rank = static_cast<int32_t>(i);
    panels[i]->Layout(queue);
  }
  // Widgets that have left their panel meanwhile are in another one before the picture is drawn.
  if (newcomers.empty()) return;
  AdoptNewcomers();
  for (Panel* panel : panels) {
    int32_t same = panel->_firstQueue;
    if (panel->_collect) panel->Layout(same);
  }
}

void Panel::Layout(int32_t& queue) {
  if (_collect || _treeChanges != Owner().TreeChanges()) Collect();
  if (_movesBelow != Owner().MovesBelow()) PlaceWidgets();
  if (_onScreen) {
    const float scale =
        TextScale(glm::length(Vec3(Owner().LocalToWorld()[1])) * 0.5f * UIRoot::VisiblePart().h);
    if (std::exchange(_textScale, scale) != scale) {
      for (Widget* widget : _widgets) {
        if (dynamic_cast<Label*>(widget)) widget->MarkChanged();
      }
    }
  }
  if (_onScreen) Settle();
  if (!_changed.empty()) FillChanged();
  if (_clip == Clipping::Soft) CheckInside();
  if (_rebatch) Rebatch();

  queue = std::max(queue, FirstQueue + std::clamp(_depth, 0, 10'000'000) * QueuesOfDepth);
  _firstQueue = queue;
  queue += static_cast<int32_t>(_batches.size()) * QueueStep;
  if (_batches.empty()) return;

  const float alpha = FinalAlpha();
  SetClips();
  for (size_t i = 0; i < _batches.size(); ++i) {
    Batch& batch = _batches[i];
    if (batch.changed) FillBatch(batch);
    batch.drawn->material.SetQueue(_firstQueue + static_cast<int32_t>(i) * QueueStep);
    batch.drawn->SetAlpha(alpha);
  }
}

// Finds all widgets below, in the order of the tree.
void Panel::Collect() {
  _collect = false;
  _treeChanges = Owner().TreeChanges();
  _onScreen = static_cast<bool>(Owner().GetInParents<UIRoot>());
  const std::vector<Widget*> before = std::exchange(_widgets, {});
  for (Widget* widget : before) widget->_order = -1;
  CollectBelow(Owner(), 1);
  std::ranges::stable_sort(_widgets, {}, &Widget::_depth);
  for (size_t i = 0; i < _widgets.size(); ++i) _widgets[i]->_order = static_cast<int32_t>(i);
  for (Widget* widget : before) {
    if (widget->_order >= 0 || widget->_panel != this) continue;
    widget->_panel = nullptr;
    widget->_batch = -1;
    std::erase(_changed, widget);
    if (widget->On()) Adopt(*widget);
  }
  if (before != _widgets) _rebatch = true;
  _movesBelow = 0;
}

void Panel::CollectBelow(Object& object, float alpha) {
  if (!object.Active()) return;
  for (const std::unique_ptr<Component>& component : object.Components()) {
    if (auto* panel = dynamic_cast<Panel*>(component.get())) {
      if (panel != this && panel->On()) return;
      continue;
    }
    auto* widget = dynamic_cast<Widget*>(component.get());
    if (!widget) continue;
    if (widget->On()) {
      if (widget->_panel != this) {
        if (widget->_panel) widget->_panel->Forget(*widget);
        widget->_panel = this;
        widget->_moves = 0;
        widget->_motion = Widget::Motion::None;
        widget->_inside = true;
        widget->_changed = true;
        _changed.push_back(widget);
      }
      if (widget->_alphaAbove != alpha) {
        widget->_alphaAbove = alpha;
        if (widget->_batch >= 0) _batches[widget->_batch].changed = true;
      }
      widget->_order = 0;
      _widgets.push_back(widget);
    }
  }
  if (const Ref<Widget> holder = object.Get<Widget>()) alpha *= holder->Alpha();
  for (size_t i = 0; i < object.Children().size(); ++i) CollectBelow(*object.Children()[i], alpha);
}

void Panel::PlaceWidgets() {
  _movesBelow = Owner().MovesBelow();
  for (Widget* widget : _widgets) {
    Object& owner = widget->Owner();
    owner.LocalToWorld();  // so that it counts the next move
    if (owner.Moves() == widget->_moves) continue;
    widget->_moves = owner.Moves();
    const Mat4 place = PlaceIn(owner, Owner());
    if (place == widget->_toPanel) continue;
    if (TextScale(glm::length(Vec3(place[1]))) != TextScale(glm::length(Vec3(widget->_toPanel[1])))) {
      widget->MarkChanged();
    }
    widget->_toPanel = place;
    Place(*widget);
    if (_onScreen && std::exchange(widget->_motion, Widget::Motion::ThisFrame) == Widget::Motion::None) {
      _moving.push_back(widget);
    }
  }
}

// Calls CameToRest for widgets that have stopped moving, by themselves or with the whole panel.
void Panel::Settle() {
  Owner().LocalToWorld();  // so that it counts the next move
  const bool movedBefore = std::exchange(_moved, _moves != Owner().Moves());
  _moves = Owner().Moves();
  if (_moved) return;
  if (movedBefore) {
    for (Widget* widget : _widgets) {
      if (widget->_inside && widget->_motion == Widget::Motion::None) widget->CameToRest();
    }
  }
  std::erase_if(_moving, [](const Ref<Widget>& widget) {
    if (!widget) return true;
    if (std::exchange(widget->_motion, Widget::Motion::LastFrame) == Widget::Motion::ThisFrame) return false;
    widget->_motion = Widget::Motion::None;
    widget->CameToRest();
    return true;
  });
}

// Called when the widget has moved, or has other corners.
void Panel::Place(Widget& widget) {
  Vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (const Vec3& position : widget._geometry.positions) {
    const Vec2 corner(widget._toPanel * Vec4(position, 1));
    low = glm::min(low, corner);
    high = glm::max(high, corner);
  }
  widget._covers = low.x > high.x ? Rect() : Rect{low.x, low.y, high.x - low.x, high.y - low.y};
  if (widget._batch < 0) return;
  _batches[widget._batch].changed = true;
  if (!_rebatch && !InOrder(widget)) _rebatch = true;
}

// Letters cost the most, and long lists have many. Widgets far outside the clipping wait until they come
// near, or a long list could fill the whole sheet of letters with invisible ones.
void Panel::FillChanged() {
  constexpr float near = 50;  // some letters reach over their label
  const Rect rect = LocalRect(), region{rect.x - near, rect.y - near, rect.w + 2 * near, rect.h + 2 * near};
  const auto isFar = [&](const Widget& widget) {
    const Rect rect = widget.LocalRect();
    const Vec2 a(widget._toPanel * Vec4(rect.x, rect.y, 0, 1));
    const Vec2 b(widget._toPanel * Vec4(rect.x + rect.w, rect.y + rect.h, 0, 1));
    const Vec2 low = glm::min(a, b), size = glm::abs(b - a);
    return !Overlap(region, {low.x, low.y, size.x, size.y});
  };
  for (Widget* widget : std::exchange(_changed, {})) {
    if (Clips() && dynamic_cast<Label*>(widget) && isFar(*widget)) {
      _changed.push_back(widget);
      continue;
    }
    widget->_changed = false;
    widget->_geometry.Clear();
    Guarded([&] { widget->Fill(widget->_geometry); }, [&] { return "drawing " + widget->Owner().Path(); });
    const bool drawn = !widget->_geometry.positions.empty();
    const Texture* texture = drawn ? widget->MainTexture().Get() : nullptr;
    const Shader* shader = drawn ? widget->UsedShader().Get() : nullptr;
    if (drawn != (widget->_batch >= 0) || texture != widget->_batchTexture ||
        shader != widget->_batchShader) {
      widget->_batchTexture = texture;
      widget->_batchShader = shader;
      _rebatch = true;
    }
    Place(*widget);
  }
}

// Leaves out widgets outside the clipping, which are most of them in long lists.
void Panel::CheckInside() {
  const Rect region = LocalRect();
  for (Widget* widget : _widgets) {
    const bool inside = !Clips() || Overlap(region, widget->_covers);
    if (inside == widget->_inside) continue;
    widget->_inside = inside;
    if (widget->_batch >= 0) _batches[widget->_batch].changed = true;
  }
}

// --- draw calls

// Whether the widget is still drawn in the right order with all others that it overlaps.
bool Panel::InOrder(const Widget& widget) const {
  return std::ranges::none_of(_widgets, [&](const Widget* other) {
    if (other->_batch < 0 || other->_batch == widget._batch) return false;
    return (other->_order < widget._order) != (other->_batch < widget._batch) &&
           Overlap(other->_covers, widget._covers);
  });
}

int32_t Panel::QueueAfter(int32_t batches) const {
  return _firstQueue + (batches - 1) * QueueStep + 1;
}

// Widgets that can share a draw call.
struct Panel::Group {
  std::vector<Widget*> widgets;
  Rect covers;
  bool apart = false;
};

// A widget joins the last draw call with its texture and shader, unless it overlaps something drawn after
// that. Just following the depth would need a draw call for nearly every icon beside a text.
std::vector<Panel::Group> Panel::GroupWidgets() {
  std::vector<Group> groups;
  size_t open = 0;  // the first one that may still be joined
  for (Widget* widget : _widgets) {
    if (widget->_geometry.positions.empty()) {
      if (widget->_parts) widget->_drawnUpTo = static_cast<int32_t>(open = groups.size());
      continue;
    }
    Group* joined = nullptr;
    for (size_t i = groups.size(); i-- > open && !joined;) {
      Group& group = groups[i];
      if (group.apart || widget->_apart) break;
      const Widget& first = *group.widgets[0];
      if (first._batchTexture == widget->_batchTexture && first._batchShader == widget->_batchShader) {
        joined = &group;
      } else if (Overlap(group.covers, widget->_covers) &&  // quick, and most are far apart
                 std::ranges::any_of(group.widgets, [&](const Widget* other) {
                   return Overlap(other->_covers, widget->_covers);
                 })) {
        break;
      }
    }
    if (!joined) {
      joined = &groups.emplace_back();
      joined->covers = widget->_covers;
      joined->apart = widget->_apart;
    }
    joined->widgets.push_back(widget);
    joined->covers = Around(joined->covers, widget->_covers);
    if (widget->_parts) widget->_drawnUpTo = static_cast<int32_t>(open = groups.size());
  }
  return groups;
}

// Draw calls that still have the same widgets are kept, because filling them is expensive.
void Panel::Rebatch() {
  _rebatch = false;
  std::vector<Group> groups = GroupWidgets();
  std::vector<Batch> before = std::exchange(_batches, {});
  _batches.reserve(groups.size());
  for (Group& group : groups) {
    Batch batch;
    const int32_t old = group.widgets[0]->_batch;
    if (old >= 0 && old < static_cast<int32_t>(before.size()) && before[old].widgets == group.widgets) {
      batch = std::move(before[old]);
    } else {
      batch.widgets = std::move(group.widgets);
    }
    _batches.push_back(std::move(batch));
  }
  for (Widget* widget : _widgets) widget->_batch = -1;
  for (size_t i = 0; i < _batches.size(); ++i) {
    Batch& batch = _batches[i];
    for (Widget* widget : batch.widgets) widget->_batch = static_cast<int32_t>(i);
    if (!batch.drawn) {
      batch.drawn = std::make_unique<WidgetBatch>(Owner());
      batch.drawn->SetClips(_clips);
    }
    batch.drawn->SetIgnoresDepth(_onScreen);
    batch.drawn->material.SetShader(batch.widgets[0]->UsedShader());
    batch.drawn->material.SetMainTexture(batch.widgets[0]->MainTexture());
    batch.drawn->material.SetQueue(_firstQueue + static_cast<int32_t>(i) * QueueStep);
  }
}

void Panel::FillBatch(Batch& batch) {
  batch.changed = false;
  ++batchesFilled;
  size_t count = 0;
  for (const Widget* widget : batch.widgets)
    count += widget->_inside ? widget->_geometry.positions.size() : 0;
  Geometry all;
  all.positions.reserve(count);
  all.uvs.reserve(count);
  all.colors.reserve(count);
  std::vector<float> grays;  // for each corner, if any is gray
  for (const Widget* widget : batch.widgets) {
    if (!widget->_inside) continue;
    const Geometry& own = widget->_geometry;
    for (const Vec3& position : own.positions) {
      all.positions.emplace_back(widget->_toPanel * Vec4(position, 1));
    }
    all.uvs.insert(all.uvs.end(), own.uvs.begin(), own.uvs.end());
    for (Color32 color : own.colors) {
      color.a = static_cast<uint8_t>(static_cast<float>(color.a) * widget->_alphaAbove + 0.5f);
      all.colors.push_back(color);
    }
    if (widget->DrawnGray()) grays.resize(all.positions.size() - own.positions.size());
    if (widget->DrawnGray()) grays.resize(all.positions.size(), 1);
  }
  if (!grays.empty()) grays.resize(all.positions.size());
  batch.drawn->SetQuads(std::move(all.positions), std::move(all.uvs), std::move(all.colors));
  batch.drawn->SetGrays(grays);
}

// Applies the clipping of this panel and of those above, in this panel's space.
void Panel::SetClips() {
  std::vector<ClipArea> clips;
  for (Ref<Object> object = &Owner(); object; object = object->Parent()) {
    const Ref<Panel> panel = object->Get<Panel>();
    if (!panel || !panel->On() || !panel->Clips()) continue;
    const Rect rect = panel->LocalRect();
    const Vec2 corner(object->Carry({rect.x, rect.y, 0}, Owner()));
    const Vec2 right(object->Carry({rect.x + rect.w, rect.y, 0}, Owner()));
    const Vec2 up(object->Carry({rect.x, rect.y + rect.h, 0}, Owner()));
    clips.push_back({corner, right - corner, up - corner, panel->ClipSoftness()});
  }
  if (clips == _clips) return;
  _clips = std::move(clips);
  for (const Batch& batch : _batches) batch.drawn->SetClips(_clips);
}

void Panel::Forget(Widget& widget) {
  if (widget._batch >= 0) _rebatch = true;
  for (Batch& batch : _batches) {
    if (std::erase(batch.widgets, &widget)) batch.changed = true;
  }
  std::erase(_widgets, &widget);
  std::erase(_changed, &widget);
  widget._panel = nullptr;
  widget._batch = -1;
}
