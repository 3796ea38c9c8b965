#pragma once

#include "game/inbox/letters/InboxManager.h"

class InboxDetailItem;
class Label;
class ScrollView;
class Table;
class UIButton;

// A whole letter. Its display format lists the parts of its body. The button below claims the rewards, or
// opens the letter's link.
class InboxItemDetailHub final : public Component {
 public:
  using Message = InboxManager::Message;
  static void Describe(Type<InboxItemDetailHub>& type);

  void Setup(const Action<>& onRefreshMessages);  // runs when a claim has changed the list
  void Teardown();
  void SetContent(const Message& data, float scrollPosition);
  float ScrollPositionY() const;

  void OnClickedGoButton();
  void OnFrame() override;

 private:
  void TeardownContent();
  void ShowBody();
  Ref<InboxDetailItem> TemplateNamed(std::string_view name) const;
  void MakeRoomForButton(bool hasAction);
  void Reposition();
  static void OnClaimed(const Message& message, bool success, InboxManager::Code code);

  Ref<ScrollView> scrollView;
  Ref<Table> contentContainer;
  Ref<InboxDetailItem> headerTemplate, textTemplate, imageTemplate, rewardsTemplate, rewardsWithTitleTemplate,
      spacerTemplate;
  Ref<UIButton> goButton;
  Ref<Label> goButtonLabel;
  int32_t fullLengthBottomAnchorOffset = 4, withButtonBottomAnchorOffset = 88;  // for the body
  float detailsFadeInDuration = 0.12f;

  Message _data;
  std::vector<Ref<InboxDetailItem>> _detailElements;
  Action<> _onRefreshMessages;
};
