#include "game/inbox/letters/InboxScreens.h"

#include "engine/toolkit/ScrollView.h"
#include "game/common/OstrelApp.h"

namespace {

// The height of the part of the contents that does not fit.
float HiddenHeight(ScrollView& view) {
  const Ref<Panel> panel = view.UsedPanel();
  const float visible = panel->Height() - panel->ClipSoftness().y * 2;
  return std::max(view.ContentBounds().Size().y - visible, 0.0f);
}

}  // namespace

float InboxScreens::ScrollPosition(ScrollView& view) {
  return view.ContentBounds().Empty() ? 0 : view.DragAmount().y * HiddenHeight(view);
}

void InboxScreens::SetScrollPosition(ScrollView& view, float position) {
  view.ShowStart();
  const float hidden = HiddenHeight(view);
  if (position > 0 && hidden > 0) view.SetDragAmount(0, std::min(position / hidden, 1.0f), true);
}
