#pragma once

#include "game/cellar/Event.h"
#include "game/inbox/letters/InboxTabGroup.h"
#include "game/ui/framework/ScreenOf.h"

// The inbox: letters, the month's login bonuses, news, and signposts. The screen's parameter keeps what was
// chosen and how far it was scrolled, so that the player finds the screen unchanged after going back.
class InboxUIHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr std::string_view UIKey = "inbox.ui";
  static constexpr EventName<InboxTab> TabSwitchedEvent{"TabSwitched"};
  static void Describe(Type<InboxUIHub>& type);

  static void Show(InboxTab tab, const std::string& messageId = "");
  static bool IsOpen() { return _isOpen; }
  static InboxTab CurrentTab() { return _currentTab; }  // even after it was closed

  using UIElement::OnExit;
  void OnEnter(const Json::Value& query) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { Close(); }
  void Close() override;  // does nothing while a gift is being requested

 private:
  void OnSwitchedToTab(InboxTab tab);

  static inline bool _isOpen = false;
  static inline InboxTab _currentTab = InboxTab::None;

  Ref<InboxTabGroup> tabGroup;
  Json::Value _args;
};
