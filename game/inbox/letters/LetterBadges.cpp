// The badges for letters.
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/events/EventScheduleManager.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/inbox/letters/InboxUIHub.h"
#include "game/system/services/KTPlayManager.h"
#include "game/ui/kit/badges/CountingBadgeInput.h"

namespace {

// Counts unread letters: those of the open tab if "dataSourcesInOrder" has it first, or else all of them.
class UnreadInboxItemsBadgeInput final : public BadgeInput {
 public:
  static void Describe(Type<UnreadInboxItemsBadgeInput>& type) {
    type.Base<BadgeInput>();
    JSON_FIELDS(UnreadInboxItemsBadgeInput, dataSourcesInOrder, categories);
  }
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    _context = std::dynamic_pointer_cast<const UnreadInboxItemsBadgeContext>(context);
    _messageTypes = App().GetGlobalConfig().inboxSettings.GetMessageTypesForCategories(categories);
    ListenTo({InboxManager::MessageReadStateChangedEvent.name, InboxManager::MessagesExpiredEvent.name,
              InboxManager::MessageDataRefreshedEvent.name, InboxManager::MarkedDirtyEvent.name,
              InboxUIHub::TabSwitchedEvent.name, EventScheduleManager::LiveEventOpenedMessage.name,
              EventScheduleManager::LiveEventClosedMessage.name,
              EventScheduleManager::LiveEventScheduleActivatedMessage.name,
              EventScheduleManager::LiveEventScheduleDeactivatedMessage.name,
              EventScheduleManager::LiveEventBecameVisibleMessage.name});
    Recount();
  }

 private:
  JSON_MEMBER_ENUM(DataSource, InboxManager, ActiveMailTab, ActiveNewsTab);

  void OnEvent(const IEvent&) override { Recount(); }
  void Recount() {
    for (const DataSource source : dataSourcesInOrder) {
      const std::optional<int32_t> count = CountIn(source);
      if (!count) continue;
      SetValue(*count);
      return OnUpdated();
    }
  }
  std::optional<int32_t> CountIn(DataSource source) const {
    if (source == DataSource::InboxManager)
      return App().GetInboxManager().GetUnreadMessagesCount(ServerTime::Now, _messageTypes);
    const InboxTab tab = source == DataSource::ActiveMailTab ? InboxTab::Mail : InboxTab::News;
    if (!_context || !InboxUIHub::IsOpen() || InboxUIHub::CurrentTab() != tab) return std::nullopt;
    const auto displayed = _context->GetDisplayedMessages();
    if (!displayed) return std::nullopt;
    return ClampValue(::InboxManager::GetUnreadMessagesCountIn(*displayed));
  }

  std::shared_ptr<const UnreadInboxItemsBadgeContext> _context;
  std::vector<DataSource> dataSourcesInOrder;
  std::vector<InboxSettings::ItemCategory> categories;
  std::vector<InboxMessageType> _messageTypes;
};

// 1 while the community has news.
class KTPlayInboxItemsBadgeInput final : public CountingBadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    CountOn({KTPlayManager::MessageReceived.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override { return app.GetKTPlayManager().GetKTPlayMessageCount(); }
};

const Json::Registered<UnreadInboxItemsBadgeInput> unreadInboxItems;
const Json::Registered<KTPlayInboxItemsBadgeInput> kTPlayInboxItems;

}  // namespace
