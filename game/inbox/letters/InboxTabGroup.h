#pragma once

#include "game/inbox/letters/InboxTabContentHub.h"

class BadgeBehaviour;
class UIButton;

JSON_ENUM(InboxTab, None, Mail, __LoginBonuses, News, Forums);

// A tab of the inbox: its button, the button's background while the tab is open, and the contents.
class InboxTabHub final : public Component {
 public:
  static void Describe(::Type<InboxTabHub>& type);

  InboxTab type = InboxTab::None;
  Ref<InboxTabContentHub> content;
  Ref<UIButton> button;
  Ref<Object> selectedBackground;
  Ref<BadgeBehaviour> badge;                // optional
  Ref<Object> badgeDisplayedMessageSource;  // holds the letters that the badge counts while they are shown

  void Setup(const Json::Value& state);
  void Teardown();
  void SetState(bool on);
  bool On() const { return _on; }

 private:
  void SetObjectStates();

  bool _on = false;
};

// Shows one of its tabs.
class InboxTabGroup final : public Component {
 public:
  static void Describe(Type<InboxTabGroup>& type);

  std::vector<Ref<InboxTabHub>> tabs;

  // The message is shown first in this tab, unless the state already contains the tab.
  void Setup(const Json::Value& state, InboxTab tab, const std::string& messageId,
             const Action<InboxTab>& onSwitchTab);
  void Teardown();
  void SetTab(InboxTab tab);

 private:
  Action<InboxTab> _onSwitchTab;
  InboxTab _currentTab = InboxTab::None;
};
