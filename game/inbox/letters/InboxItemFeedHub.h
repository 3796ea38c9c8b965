#pragma once

#include "game/inbox/letters/InboxManager.h"
#include "game/inbox/letters/InboxTabContentHub.h"

class Grid;
class InboxItemCellHub;
class InboxItemDetailHub;
class ScrollView;

// The letters of one kind: a list, and the chosen letter next to it.
class InboxItemFeedHub final : public InboxTabContentHub {
 public:
  using Messages = InboxManager::Messages;
  static void Describe(Type<InboxItemFeedHub>& type);

  void Setup(const Json::Value& state) override { _state = state; }
  void OnBecameActive() override;
  void OnBecameInactive() override;

 private:
  void LoadMessages(const Action<const Messages&>& onLoaded);
  void OnMessagesLoaded(const Messages& messages);
  int32_t IndexToOpen(const Messages& messages) const;
  void ShowMessages(const Messages& messages);
  void SetZeroCaseState(bool active);
  void Select(int32_t index);
  void OnItemSelected(const Ref<InboxItemCellHub>& cell);
  void OnRefreshMessages();  // after a claim

  Ref<Grid> grid;
  Ref<ScrollView> scrollView;
  Ref<InboxItemCellHub> itemTemplate;
  Ref<InboxItemDetailHub> detail;
  std::vector<Ref<Object>> activateOnZeroCase, deactivateOnZeroCase;
  InboxManager::Sorting sorting = InboxManager::Sorting::Descending;
  InboxSettings::ItemCategory category = InboxSettings::ItemCategory::Mail;

  Json::Value _state;
  std::vector<Ref<InboxItemCellHub>> _items;  // those in use come first, in the order of the list
  Ref<InboxItemCellHub> _selectedCell;
};
