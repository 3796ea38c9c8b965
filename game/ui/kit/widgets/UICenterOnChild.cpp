#include "game/ui/kit/widgets/UICenterOnChild.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollBar.h"
#include "engine/toolkit/Spring.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/WrapContent.h"

static const Json::Registered<UICenterOnChild> registered;

namespace {

Vec3 CenterOf(const Panel& panel) {
  const Rect region = panel.LocalRect();
  return panel.Owner().ToWorld(Vec3(region.x + region.w / 2, region.y + region.h / 2, 0));
}

}  // namespace

void UICenterOnChild::Describe(Type<UICenterOnChild>& type) {
  type.Base<Component>();
  type.Field("springStrength", &UICenterOnChild::springStrength);
  type.Field("nextPageThreshold", &UICenterOnChild::nextPageThreshold);
  type.Field("Delay", &UICenterOnChild::Delay);
  type.Field("ByPassDelay", &UICenterOnChild::ByPassDelay);
}

// If the screen has already chosen an item, it stays.
void UICenterOnChild::OnFirstFrame() {
  if (!_centeredObject) Recenter();
}

void UICenterOnChild::OnSwitchedOn() {
  if (!_scrollView) return;
  _scrollView->SetCentering(this);
  Recenter();
}

void UICenterOnChild::OnSwitchedOff() {
  if (_scrollView) _scrollView->SetCentering(nullptr);
}

bool UICenterOnChild::FindScrollView() {
  if (_scrollView) return true;
  _scrollView = Owner().GetInParents<ScrollView>();
  if (!_scrollView) {
    Log::Warning("UICenterOnChild requires ScrollView on a parent object in order to work");
    SetEnabled(false);
    return false;
  }
  _scrollView->SetCentering(this);
  const Action<> dragged(this, &UICenterOnChild::OnDragFinished);
  _scrollView->onDragFinished.Add(dragged);
  for (const Ref<ScrollBar>& bar : {_scrollView->horizontalBar, _scrollView->verticalBar}) {
    if (bar) bar->onDragFinished.Add(dragged);
  }
  return true;
}

void UICenterOnChild::OnDragFinished() {
  if (Enabled()) Recenter();
}

bool UICenterOnChild::IsPassDelay() const {
  return ByPassDelay || _startRecenter + Delay < Clock::Time();
}

void UICenterOnChild::Recenter() {
  _startRecenter = Clock::Time();
  _finishedRecenter = false;
  _wished = true;
  _drag = Touch::Now().dragging ? Touch::Now().totalMovement : Vec2(0);
  if (FindScrollView()) UpdateRecenter();
}

// The scroll view only asks for this while it coasts, and never for pages. All other requests are served
// here.
void UICenterOnChild::OnLateFrame() {
  if (_wished && _scrollView && !_scrollView->IsPressed()) UpdateRecenter();
}

void UICenterOnChild::UpdateRecenter() {
  if (!IsPassDelay() || !FindScrollView() || !_scrollView->UsedPanel() || Owner().ChildCount() == 0) return;
  const Vec3 panelCenter = CenterOf(*_scrollView->UsedPanel());
  Vec3 momentum = _scrollView->CurrentMomentum() * _scrollView->momentumAmount;
  const Vec3 onTheWay = Spring::Dampen(momentum, 9, 2);
  CenterOn(ChooseTarget(panelCenter - onTheWay * 0.01f), panelCenter);
}

Ref<Object> UICenterOnChild::ChooseTarget(Vec3 pickingPoint) {
  std::vector<Ref<Object>> items;
  if (const Ref<Grid> grid = Owner().Get<Grid>()) {
    items = grid->OrderedChildren();
  } else {
    for (const std::unique_ptr<Object>& child : Owner().Children()) items.emplace_back(child.get());
  }
  std::erase_if(items, [](const Ref<Object>& item) { return !item->Active(); });
  if (items.empty()) return nullptr;
  const auto distance = [&](const Ref<Object>& item) { return Distance(item->Position(), pickingPoint); };
  const auto closest = std::ranges::min_element(items, {}, distance);
  if (nextPageThreshold == 0 || *closest != _centeredObject) return *closest;

  const Vec3 drag = Owner().LocalRotation() * Vec3(_drag, 0);
  const float measure = _scrollView->movement == ScrollMovement::Horizontal ? drag.x
                        : _scrollView->movement == ScrollMovement::Vertical ? drag.y
                                                                            : Length(drag);
  if (std::abs(measure) <= PageThreshold()) return *closest;
  const ptrdiff_t next = closest - items.begin() + (measure > 0 ? -1 : 1), count = std::ssize(items);
  return items[Owner().Get<WrapContent>() ? (next + count) % count
                                          : std::clamp<ptrdiff_t>(next, 0, count - 1)];
}

void UICenterOnChild::CenterOn(const Ref<Object>& target) {
  if (FindScrollView() && _scrollView->UsedPanel()) CenterOn(target, CenterOf(*_scrollView->UsedPanel()));
}

void UICenterOnChild::CenterOn(const Ref<Object>& target, Vec3 panelCenter) {
  _centeredObject = target;
  _wished = false;
  _drag = Vec2(0);
  if (target) {
    Object& panel = _scrollView->Owner();
    Vec3 offset = panel.ToLocal(target->Position()) - panel.ToLocal(panelCenter);
    if (!_scrollView->CanMoveHorizontally()) offset.x = 0;
    if (!_scrollView->CanMoveVertically()) offset.y = 0;
    offset.z = 0;
    Spring::Begin(panel, panel.LocalPosition() - offset, springStrength)
        .onFinished.AddOnce({this, &UICenterOnChild::OnSpringArrived});
  }
  onCenter(target);
}

void UICenterOnChild::OnSpringArrived() {
  onFinished();
  SetFinishedRecenter(true);
}

void UICenterOnChild::SetFinishedRecenter(bool finished) {
  _finishedRecenter = finished;
  if (finished) ByPassDelay = false;
}
