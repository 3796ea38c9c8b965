#include "game/inbox/letters/InboxItemCellHub.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/profile/InboxMessage.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<InboxItemCellHub> registered;

namespace {

// The icon tells the kinds of letters apart.
const char* IconOf(const InboxMessage& message) {
  switch (message.Type) {
    case InboxMessageType::ClaimableMessage:
      return "gift";
    case InboxMessageType::PvPLeagueClaim:
    case InboxMessageType::LeaderboardClaim:
      return "trophy";
    case InboxMessageType::Event:
    case InboxMessageType::UpcomingEvent:
      return "event";
    case InboxMessageType::LoginBonus:
    case InboxMessageType::UpcomingLoginBonus:
      return "calendar";
    default:
      return "inbox";
  }
}

}  // namespace

void InboxItemCellHub::Describe(Type<InboxItemCellHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(InboxItemCellHub, subject, from, date, expires, background, icon, unread, unreadSprite,
              readSprite, selectedSprite);
  type.Operation("OnClicked", &InboxItemCellHub::OnClicked);
}

void InboxItemCellHub::Setup(const Message& data, const Action<const Ref<InboxItemCellHub>&>& onSelected) {
  StopAllRoutines();
  _data = data;
  _onSelected = onSelected;
  _selected = false;
  const LocalizationManager& texts = App().GetLocalizationManager();
  subject->SetText(data->GetSubject(texts));
  from->SetText(data->GetFrom(texts));
  date->SetText(Culture::ShortDate(data->Date));
  icon->SetSpriteName(IconOf(*data));

  const ColorManager& colors = App().GetColorManager();
  _safeTimerColor = colors.GetColorByName("InboxTimerColorSafe");
  _dangerTimerColor = colors.GetColorByName("InboxTimerColorDanger");
  _expiredTimerColor = colors.GetColorByName("InboxTimerColorExpired");
  expires->SetText("");
  if (_safeTimerColor) Paint(*_safeTimerColor, *_safeTimerColor, 0);
  _previousTimeRemaining = std::numeric_limits<int64_t>::max();
  UpdateCellTimer();
  UpdateCellVisualState();
}

void InboxItemCellHub::SetSelected(bool selected) {
  _selected = selected;
  UpdateCellVisualState();
}

void InboxItemCellHub::MarkRead() {
  App().GetInboxManager().SetMessageReadState(_data, true);
  UpdateCellVisualState();
}

void InboxItemCellHub::UpdateCellVisualState() {
  background->SetSpriteName(_selected ? selectedSprite : _data->Seen ? readSprite : unreadSprite);
  SetShown(unread, !_data->Seen);
}

// --- the countdown

void InboxItemCellHub::OnFrame() {
  if (_data) UpdateCellTimer();
}

void InboxItemCellHub::UpdateCellTimer() {
  if (!_data->DoesExpire()) return;
  const int64_t remaining = _data->GetTimeRemaining(ServerTime::Now);
  const int64_t previous = std::exchange(_previousTimeRemaining, remaining);
  if (remaining == previous) return;
  if (remaining == 0) {
    expires->SetText(T("tf_inbox_item_expired"));
    StopAllRoutines();
    if (_expiredTimerColor) Paint(*_expiredTimerColor, *_expiredTimerColor, 0);
    return;
  }
  expires->SetText(DurationText(remaining));
  const InboxSettings& settings = App().GetGlobalConfig().inboxSettings;
  const auto isDanger = [&](int64_t time) {
    return static_cast<float>(time) <= settings.expirationTimerDangerZone;
  };
  if (isDanger(remaining) && !isDanger(previous) && _safeTimerColor && _dangerTimerColor)
    Start(FadeToDanger(settings.expirationTimerColorFadeDuration));
}

Routine InboxItemCellHub::FadeToDanger(float duration) {
  for (float time = 0; time < duration; time += Clock::FrameTime()) {
    Paint(*_safeTimerColor, *_dangerTimerColor, time / duration);
    co_await NextFrame();
  }
  Paint(*_safeTimerColor, *_dangerTimerColor, 1);
}

void InboxItemCellHub::Paint(const ColorConfig& from, const ColorConfig& to, float t) {
  const Color main = Lerp(from.MainColor, to.MainColor, t);
  expires->SetGradient(from.Gradient && to.Gradient);
  if (expires->HasGradient()) {
    expires->SetGradientColors(main, Lerp(from.SubColor, to.SubColor, t));
  } else {
    expires->SetTint(main);
  }
}
