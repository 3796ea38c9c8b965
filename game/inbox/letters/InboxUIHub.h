#pragma once

#include "game/cellar/Event.h"
#include "game/inbox/letters/InboxTabGroup.h"
#include "game/ui/framework/ScreenOf.h"

// The inbox: letters, the month's login bonuses, news, and signposts. What has been chosen and how far it has
// been scrolled lies in the screen's parameter, so that going back to it finds it as it was.
class InboxUIHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr std::string_view UIKey = "inbox.ui";
  static constexpr EventName<InboxTab> TabSwitchedEvent{"TabSwitched"};
  static void Describe(Type<InboxUIHub>& type);

  static void Show(InboxTab tab, const std::string& messageId = "");
  static bool IsOpen() { return _isOpen; }
  static InboxTab CurrentTab() { return _currentTab; }  // also after it was closed

  using UIElement::OnExit;
  void OnEnter(const Json::Value& query) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { Close(); }
  void Close() override;  // not while a gift is on its way

 private:
  void OnSwitchedToTab(InboxTab tab);

  static inline bool _isOpen = false;
  static inline InboxTab _currentTab = InboxTab::None;

  Ref<InboxTabGroup> tabGroup;
  Json::Value _args;
};
