#include "game/inbox/letters/InboxTabGroup.h"

#include "engine/objects/References.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/inbox/letters/InboxItemCellHub.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<InboxTabHub> registeredTab;
const Json::Registered<InboxTabGroup> registered;

}  // namespace

// --- a tab

void InboxTabHub::Describe(::Type<InboxTabHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(InboxTabHub, type, content, button, selectedBackground, badge, badgeDisplayedMessageSource);
}

void InboxTabHub::Setup(const Json::Value& state) {
  content->Setup(state);
  SetObjectStates();
  if (!badge) return;
  using Messages = UnreadInboxItemsBadgeContext::Messages;
  const auto displayed = [this]() -> std::optional<Messages> {
    if (!badgeDisplayedMessageSource) return std::nullopt;
    Messages messages;
    for (const Ref<InboxItemCellHub>& cell : badgeDisplayedMessageSource->GetAllInTree<InboxItemCellHub>())
      messages.push_back(cell->Data());
    return messages;
  };
  badge->Setup(
      std::make_shared<UnreadInboxItemsBadgeContext>(Query<std::optional<Messages>()>(this, displayed)));
}

void InboxTabHub::Teardown() {
  content->SetActive(false);
  content->Teardown();
  if (badge) badge->Teardown();
}

void InboxTabHub::SetState(bool on) {
  if (std::exchange(_on, on) != on) SetObjectStates();
}

void InboxTabHub::SetObjectStates() {
  content->SetActive(_on);
  SetShown(button, !_on);
  selectedBackground->SetActive(_on);
}

// --- all tabs

void InboxTabGroup::Describe(Type<InboxTabGroup>& type) {
  type.Base<Component>();
  JSON_FIELDS(InboxTabGroup, tabs);
}

void InboxTabGroup::Setup(const Json::Value& state, InboxTab tab, const std::string& messageId,
                          const Action<InboxTab>& onSwitchTab) {
  _onSwitchTab = onSwitchTab;
  if (!state["tabs"].IsArray()) state.SetItem("tabs", Json::Value::Array());
  const Json::Value states = state["tabs"];
  for (int32_t i = 0; i < std::ssize(tabs); ++i) {
    if (!states[i].IsObject()) {
      states.SetItem(i, Json::Value::Object());
      if (tabs[i]->type == tab) states[i].SetItem("startMessageId", messageId);
    }
    tabs[i]->Setup(states[i]);
    tabs[i]->button->onClick.Set({this, [this, type = tabs[i]->type] { SetTab(type); }});
  }
  SetTab(tab);
}

void InboxTabGroup::Teardown() {
  for (const Ref<InboxTabHub>& tab : tabs) tab->Teardown();
}

// Closes the old tab before it opens the new one.
void InboxTabGroup::SetTab(InboxTab tab) {
  if (std::exchange(_currentTab, tab) == tab) return;
  for (const bool on : {false, true}) {
    for (const Ref<InboxTabHub>& each : tabs) {
      if ((each->type == tab) == on) each->SetState(on);
    }
  }
  _onSwitchTab(tab);
}
