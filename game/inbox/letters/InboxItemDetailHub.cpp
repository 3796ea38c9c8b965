#include "game/inbox/letters/InboxItemDetailHub.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tweens.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/inbox/letters/InboxDetailItems.h"
#include "game/inbox/letters/InboxScreens.h"
#include "game/profile/InboxMessage.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "game/ui/kit/widgets/UIButton.h"

using namespace InboxScreens;

static const Json::Registered<InboxItemDetailHub> registered;

void InboxItemDetailHub::Describe(Type<InboxItemDetailHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(InboxItemDetailHub, scrollView, contentContainer, headerTemplate, textTemplate, imageTemplate,
              rewardsTemplate, rewardsWithTitleTemplate, spacerTemplate, goButton, goButtonLabel,
              fullLengthBottomAnchorOffset, withButtonBottomAnchorOffset, detailsFadeInDuration);
  type.Operation("OnClickedGoButton", &InboxItemDetailHub::OnClickedGoButton);
}

void InboxItemDetailHub::Setup(const Action<>& onRefreshMessages) {
  _onRefreshMessages = onRefreshMessages;
  goButton->Owner().SetActive(false);
}

void InboxItemDetailHub::Teardown() {
  TeardownContent();
  _onRefreshMessages = {};
}

void InboxItemDetailHub::TeardownContent() {
  _data = nullptr;
  for (const Ref<InboxDetailItem>& item : std::exchange(_detailElements, {})) Object::Destroy(&item->Owner());
}

// --- the body

void InboxItemDetailHub::SetContent(const Message& data, float scrollPosition) {
  if (data == _data) return;
  TeardownContent();
  _data = data;
  const bool hasAction = App().GetInboxManager().MessageHasCallToAction(*data);
  goButton->Owner().SetActive(hasAction);
  goButtonLabel->SetText(data->GetButtonLabel(App().GetLocalizationManager()));
  MakeRoomForButton(hasAction);
  ShowBody();
  Reposition();
  SetScrollPosition(*scrollView, scrollPosition);
  scrollView->UsedPanel()->SetAlpha(0);
  TweenAlpha::Begin(scrollView->Owner(), detailsFadeInDuration, 1);
  OnFrame();
}

void InboxItemDetailHub::ShowBody() {
  const auto& format = App().GetInboxDisplayFormatManager().GetFormatsOrDefault(_data->DisplayFormat);
  for (size_t i = 0; i < format.size(); ++i) {
    const Ref<InboxDetailItem> original = TemplateNamed(format[i].Template);
    if (!original) {
      LoggingManager::LogWarning("Ignoring item " + std::to_string(i) + " in message " + _data->ID +
                                 ", missing template " + format[i].Template + ".");
      continue;
    }
    const Ref<Object> copy = Object::Copy(original->Owner(), &contentContainer->Owner());
    copy->SetActive(true);
    const Ref<InboxDetailItem> item = copy->Get<InboxDetailItem>();
    item->onResized = {this, &InboxItemDetailHub::Reposition};
    if (item->Setup(format[i], _data)) {
      _detailElements.push_back(item);
    } else {
      Object::Destroy(copy);
    }
  }
}

Ref<InboxDetailItem> InboxItemDetailHub::TemplateNamed(std::string_view name) const {
  const std::pair<std::string_view, Ref<InboxDetailItem>> templates[] = {
      {"headerTemplate", headerTemplate},   {"textTemplate", textTemplate},
      {"rewardsTemplate", rewardsTemplate}, {"rewardsWithTitleTemplate", rewardsWithTitleTemplate},
      {"imageTemplate", imageTemplate},     {"spacerTemplate", spacerTemplate}};
  for (const auto& [key, item] : templates) {
    if (key == name) return item;
  }
  return nullptr;
}

void InboxItemDetailHub::MakeRoomForButton(bool hasAction) {
  const Ref<Panel> panel = scrollView->UsedPanel();
  panel->anchors.bottom.offset = hasAction ? withButtonBottomAnchorOffset : fullLengthBottomAnchorOffset;
  panel->UpdateAnchors();
}

void InboxItemDetailHub::Reposition() {
  contentContainer->Reposition();
  scrollView->InvalidateBounds();
  scrollView->RestrictWithinBounds(true);
}

float InboxItemDetailHub::ScrollPositionY() const {
  return ScrollPosition(*scrollView);
}

// --- the button

void InboxItemDetailHub::OnFrame() {
  if (!_data) return;
  const bool isOpen = !_data->HasExpired(ServerTime::Now) && !_data->WasClaimed;
  if (goButton->IsEnabled() != isOpen) goButton->SetIsEnabled(isOpen);
  for (const Ref<InboxDetailItem>& item : _detailElements) item->OnUpdate();
}

void InboxItemDetailHub::OnClickedGoButton() {
  InboxManager& inbox = App().GetInboxManager();
  if (!_data || inbox.TransactionInProgress() || _data->WasClaimed) return;
  // The player must see the rewards even if this screen is gone by then.
  const auto answered = [self = Ref<InboxItemDetailHub>(this), message = _data](bool success,
                                                                                InboxManager::Code code) {
    OnClaimed(message, success, code);
    if (self && (message->WasClaimed || !success)) self->_onRefreshMessages();
  };
  inbox.HandleMessageCallToAction(_data, answered);
}

void InboxItemDetailHub::OnClaimed(const Message& message, bool success, InboxManager::Code code) {
  if (!success) {
    Helpers::QueueImportantPopup(T("tf_inbox_claim_failed_caption"),
                                 T("tf_inbox_claim_error_" + std::string(Json::NameOf(code))),
                                 T("tf_inbox_claim_error_button"), {});
  } else if (message->WasClaimed) {
    const bool isFromLeaderboard = message->Type != InboxMessageType::ClaimableMessage;
    if (isFromLeaderboard) TrackingManager::Current().TrackPvpReward(*message);
    RewardsPopupHub::ShowFromRewards(message->Rewards, RewardsFlowType::Mission,
                                     "tf_leaderboard_rewards_claim_title",
                                     "tf_leaderboard_rewards_claim_header");
  }
}
