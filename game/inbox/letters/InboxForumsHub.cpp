#include "game/inbox/letters/InboxForumsHub.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/inbox/letters/InboxScreens.h"
#include "game/ui/kit/widgets/UIButton.h"

using namespace InboxScreens;

namespace {

const Json::Registered<InboxForumItemHub> registeredItem;
const Json::Registered<InboxForumsHub> registered;

}  // namespace

void InboxForumItemHub::Describe(Type<InboxForumItemHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(InboxForumItemHub, button, title, byline, image);
  type.Operation("OnClickedGoButton", &InboxForumItemHub::OnClickedGoButton);
}

void InboxForumItemHub::Setup(const InboxForumItem& data) {
  _targetUri = data.TargetUri;
  title->SetText(T(data.Title));
  byline->SetText(T(data.Byline));
  image->SetSpriteName(data.Image);
  button->SetIsEnabled(!_targetUri.empty());
}

void InboxForumItemHub::OnClickedGoButton() {
  if (!_targetUri.empty()) App().GetURLHandler().HandleURL(_targetUri);
}

void InboxForumsHub::Describe(Type<InboxForumsHub>& type) {
  type.Base<InboxTabContentHub>();
  JSON_FIELDS(InboxForumsHub, grid, scrollView, itemTemplate);
}

void InboxForumsHub::OnBecameActive() {
  itemTemplate->Owner().SetActive(false);
  for (const InboxForumItem& entry : App().GetGlobalConfig().inboxSettings.forumItems) {
    const Ref<Object> item = Object::Copy(itemTemplate->Owner(), &grid->Owner());
    item->SetName("Sign" + std::to_string(_items.size() + 1));
    item->SetActive(true);
    _items.push_back(item->Get<InboxForumItemHub>());
    _items.back()->Setup(entry);
  }
  grid->Reposition();
  SetScrollPosition(*scrollView, _state["scrollPosition"].AsFloat());
}

void InboxForumsHub::OnBecameInactive() {
  _state.SetItem("scrollPosition", ScrollPosition(*scrollView));
  for (const Ref<InboxForumItemHub>& item : std::exchange(_items, {})) Object::Destroy(&item->Owner());
}
