#include "game/inbox/letters/InboxItemFeedHub.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/ServerTime.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/inbox/letters/InboxItemCellHub.h"
#include "game/inbox/letters/InboxItemDetailHub.h"
#include "game/inbox/letters/InboxScreens.h"
#include "game/profile/InboxMessage.h"

using namespace InboxScreens;

static const Json::Registered<InboxItemFeedHub> registered;

namespace {

// Which letter to open after a claim, which may have removed the letter at `place`. If that is still there,
// it stays open. If not, this looks down the list, and then back up: first for a new one, then for rewards.
int32_t NextAfterClaim(const InboxManager::Messages& messages, int32_t place, const std::string& id) {
  const int32_t count = static_cast<int32_t>(messages.size());
  std::vector<int32_t> order;
  for (int32_t i = place; i < count; ++i) order.push_back(i);
  for (int32_t i = std::min(place, count) - 1; i >= 0; --i) order.push_back(i);
  const auto first = [&](const auto& fits) -> std::optional<int32_t> {
    const auto found = std::ranges::find_if(order, [&](int32_t i) { return fits(*messages[i]); });
    return found == order.end() ? std::nullopt : std::optional(*found);
  };
  if (const auto same = first([&](const InboxMessage& message) { return message.ID == id; })) return *same;
  if (const auto unread = first([](const InboxMessage& message) { return !message.Seen; })) return *unread;
  const auto brings = [](const InboxMessage& message) {
    return App().GetInboxManager().MessageIsCollectible(message);
  };
  return first(brings).value_or(0);
}

}  // namespace

void InboxItemFeedHub::Describe(Type<InboxItemFeedHub>& type) {
  type.Base<InboxTabContentHub>();
  JSON_FIELDS(InboxItemFeedHub, grid, scrollView, itemTemplate, detail, activateOnZeroCase,
              deactivateOnZeroCase, sorting, category);
}

void InboxItemFeedHub::OnBecameActive() {
  itemTemplate->Owner().SetActive(false);
  detail->Setup({this, &InboxItemFeedHub::OnRefreshMessages});
  for (const std::vector<Ref<Object>>& objects : {activateOnZeroCase, deactivateOnZeroCase})
    for (const Ref<Object>& object : objects) object->SetActive(false);  // until the letters are loaded
  LoadMessages({this, &InboxItemFeedHub::OnMessagesLoaded});
}

void InboxItemFeedHub::OnBecameInactive() {
  _state.SetItem("itemsScrollPos", ScrollPosition(*scrollView));
  _state.SetItem("detailsScrollPos", detail->ScrollPositionY());
  detail->Teardown();
  for (const Ref<InboxItemCellHub>& item : std::exchange(_items, {})) Object::Destroy(&item->Owner());
  _selectedCell = nullptr;
}

void InboxItemFeedHub::LoadMessages(const Action<const Messages&>& onLoaded) {
  const auto loaded = [this, onLoaded](const Messages& messages) {
    if (Owner().ActiveSelf()) onLoaded(messages);
  };
  App().GetInboxManager().GetMessages(
      ServerTime::Now, {this, loaded}, sorting,
      App().GetGlobalConfig().inboxSettings.GetMessageTypesForCategories({category}));
}

void InboxItemFeedHub::OnMessagesLoaded(const Messages& messages) {
  const int32_t index = IndexToOpen(messages);
  _state.SetItem("startMessageId", "");
  ShowMessages(messages);
  SetScrollPosition(*scrollView, _state["itemsScrollPos"].AsFloat());
  Select(index);
}

int32_t InboxItemFeedHub::IndexToOpen(const Messages& messages) const {
  const std::string wanted = _state["startMessageId"].Text();
  const auto found = std::ranges::find(messages, wanted, &InboxMessage::ID);
  if (!wanted.empty() && found != messages.end()) return static_cast<int32_t>(found - messages.begin());
  if (_state.Has("selectedIndex"))
    return std::min(_state["selectedIndex"].AsInt(), static_cast<int32_t>(messages.size()) - 1);
  return App().GetGlobalConfig().inboxSettings.autoSelectFirstItemOnOpen ? 0 : -1;
}

void InboxItemFeedHub::ShowMessages(const Messages& messages) {
  SetZeroCaseState(messages.empty());
  const auto make = [this] {
    return Object::Copy(itemTemplate->Owner(), &grid->Owner())->Get<InboxItemCellHub>();
  };
  const auto show = [&](int32_t i, const Ref<InboxItemCellHub>& cell) {
    cell->Owner().SetName(messages[i]->ID);
    cell->Setup(messages[i], {this, &InboxItemFeedHub::OnItemSelected});
  };
  _selectedCell = nullptr;
  Helpers::CreateReusableItemsWithPool<InboxItemCellHub>(static_cast<int32_t>(messages.size()), _items,
                                                         grid->Owner(), make, show);
  grid->Reposition();
}

void InboxItemFeedHub::SetZeroCaseState(bool active) {
  for (const Ref<Object>& object : activateOnZeroCase) object->SetActive(active);
  for (const Ref<Object>& object : deactivateOnZeroCase) object->SetActive(!active);
}

void InboxItemFeedHub::Select(int32_t index) {
  if (index >= 0 && index < std::ssize(_items) && _items[index]->Owner().ActiveSelf())
    OnItemSelected(_items[index]);
}

void InboxItemFeedHub::OnItemSelected(const Ref<InboxItemCellHub>& cell) {
  if (cell == _selectedCell) return;
  if (_selectedCell) _selectedCell->SetSelected(false);
  _selectedCell = cell;
  cell->SetSelected(true);
  cell->MarkRead();
  _state.SetItem("selectedIndex", static_cast<int32_t>(std::ranges::find(_items, cell) - _items.begin()));
  detail->SetContent(cell->Data(), _state["detailsScrollPos"].AsFloat());
  _state.SetItem("detailsScrollPos", 0.0f);
}

void InboxItemFeedHub::OnRefreshMessages() {
  const int32_t place = _state["selectedIndex"].AsInt();
  const std::string id = _selectedCell ? _selectedCell->Data()->ID : "";
  const auto refreshed = [this, place, id](const Messages& messages) {
    const float scrolled = ScrollPosition(*scrollView);
    ShowMessages(messages);
    SetScrollPosition(*scrollView, scrolled);
    if (!messages.empty()) Select(NextAfterClaim(messages, place, id));
  };
  LoadMessages({this, refreshed});
}
