#include "engine/toolkit/WrapContent.h"

#include "engine/toolkit/ScrollView.h"

static const Json::Registered<WrapContent> registered;

void WrapContent::Describe(Type<WrapContent>& type) {
  type.Base<Component>();
  type.Field("itemSize", &WrapContent::itemSize);
}

void WrapContent::OnLateFrame() {
  const Ref<ScrollView> view = Owner().GetInParents<ScrollView>();
  const auto count = std::ranges::count_if(Owner().Children(), &Object::ActiveSelf);
  const float ring = itemSize * static_cast<float>(count);
  if (!view || !view->UsedPanel() || ring <= 0) return;
  view->restrictWithinPanel = view->disableDragIfFits = false;  // a ring has no end

  const int axis = view->CanMoveHorizontally() ? 0 : 1;
  const float middle = view->Owner().Carry(view->UsedPanel()->LocalCenter(), Owner())[axis];
  for (const std::unique_ptr<Object>& child : Owner().Children()) {
    Vec3 place = child->LocalPosition();
    // A child that is exactly opposite must not jump from side to side.
    if (std::abs(middle - place[axis]) < ring * 0.5f + 1) continue;
    place[axis] += std::round((middle - place[axis]) / ring) * ring;
    child->SetLocalPosition(place);
  }
}
