// The kinds of badge input. Nobody but the factory names them.

#include "game/ui/kit/badges/BadgeInputFactory.h"

#include "engine/base/Bin.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceMissionController.h"
#include "game/app/OstrelApp.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/EventScheduleManager.h"
#include "game/campaign/EventSeenTracking.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/rules/MoveModel.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/gear/HeroGearController.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/inbox/InboxManager.h"
#include "game/inbox/InboxUIHub.h"
#include "game/inbox/bridges/KTPlayManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/MissionInstance.h"
#include "game/profile/Profile.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/kit/badges/BadgeManager.h"
#include "game/ui/kit/badges/BadgeWrapper.h"
#include "game/ui/kit/widgets/UIHeroProfileEvents.h"
#include "json/Converter.h"

namespace {

// Counts when it is set up, and again after each of its events.
class CountingBadgeInput : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

 protected:
  void CountOn(std::initializer_list<std::string_view> eventNames) {
    ListenTo(eventNames);
    Recount();
  }

 private:
  virtual int64_t Count(OstrelApp& app) const = 0;
  virtual bool Concerns(const IEvent&) const { return true; }

  void Recount() {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    SetValue(ClampValue(app ? Count(*app) : 0));
  }
  void OnEvent(const IEvent& event) override {
    if (!Concerns(event)) return;
    Recount();
    OnUpdated();
  }
};

// 1 while today's reward waits.
class LoginRewardsBadgeInput final : public CountingBadgeInput {
 public:
  using CountingBadgeInput::CountingBadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    CountOn({LoginRewardManager::LoginRewardDataLoadedEvent.name,
             LoginRewardManager::LoginRewardProfileDataUpdatedEvent.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override {
    const LoginRewardManager& rewards = app.GetLoginRewardManager();
    return rewards.CanCollectDailyLoginReward() && rewards.NumberOfRewardsInCurrentMonth() > 0;
  }
};

// The missions of the screen's list that are in one of the "categories" and one of the "states". Where none
// is named, any will do.
class MissionsBadgeInput final : public CountingBadgeInput {
 public:
  using CountingBadgeInput::CountingBadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    _context = std::dynamic_pointer_cast<const MissionListBadgeContext>(context);
    _states = Json::Converter::AsEnumList<MissionInstance::MissionState>(Args()["states"]);
    _categories.clear();
    for (const Json::Value category : Args()["categories"].Elements()) _categories.push_back(category.Text());
    CountOn({Profile::CurrencyChangedEventName.name, Profile::ProfileLoadedEventName.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override {
    if (!_context) return 0;
    return std::ranges::count_if(_context->GetMissions(), [&](const auto& mission) {
      return HasWantedState(*mission) && HasWantedCategory(*mission, app.GetProtoDB());
    });
  }
  bool HasWantedState(const MissionInstance& mission) const {
    return _states.empty() || std::ranges::count(_states, mission.State) > 0;
  }
  bool HasWantedCategory(const MissionInstance& mission, const ProtoDBManager& protoDB) const {
    if (_categories.empty()) return true;
    const std::shared_ptr<const MissionPrototype> proto = mission.GetPrototype(protoDB);
    return proto && std::ranges::count(_categories, proto->Category) > 0;
  }

  std::shared_ptr<const MissionListBadgeContext> _context;
  std::vector<std::string> _categories;
  std::vector<MissionInstance::MissionState> _states;
};

// The live events of the screen's list that are open, and that the player has not looked at.
class LiveEventsBadgeInput final : public CountingBadgeInput {
 public:
  using CountingBadgeInput::CountingBadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    _context = std::dynamic_pointer_cast<const LiveEventListBadgeContext>(context);
    using Schedules = EventScheduleManager;
    CountOn({EventSeenTracking::SeenDataUpdatedMessage.name,
             Schedules::LiveEventScheduleActivatedMessage.name,
             Schedules::LiveEventScheduleDeactivatedMessage.name, Schedules::LiveEventOpenedMessage.name,
             Schedules::LiveEventClosedMessage.name});
    OnUpdated();
  }

 private:
  int64_t Count(OstrelApp& app) const override {
    if (!_context) return 0;
    const int64_t now = ServerTime::Now;
    return std::ranges::count_if(_context->GetLiveEvents(), [&](const ScheduledEvent& event) {
      return event.IsEventOpen(now) && !EventSeenTracking::WasEventSeen(app.GetOptionsManager(), now, event);
    });
  }

  std::shared_ptr<const LiveEventListBadgeContext> _context;
};

// Asks about the hero of its context; 0 if there is no such hero.
class CharacterBadgeInput : public CountingBadgeInput {
 public:
  using CountingBadgeInput::CountingBadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    _context = std::dynamic_pointer_cast<const CharacterBadgeContext>(context);
    Begin();
  }

 protected:
  CharacterManager::Character Hero() const {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    return app && _context ? app->GetProfile().CharacterManager().GetAnyCharacterById(_context->characterId)
                           : nullptr;
  }

 private:
  virtual void Begin() = 0;  // with CountOn
  virtual int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const = 0;

  int64_t Count(OstrelApp& app) const final {
    const CharacterManager::Character hero = Hero();
    return hero ? CountFor(*hero, app) : 0;
  }

  std::shared_ptr<const CharacterBadgeContext> _context;
};

// 1 while the shards are there that bring the hero into the company.
class CharacterUnlockableBadgeInput final : public CharacterBadgeInput {
 public:
  using CharacterBadgeInput::CharacterBadgeInput;

 private:
  void Begin() override {
    CountOn({InventoryManager::InventoryLoadedEventName.name, Profile::CharacterRankedUpEventName.name});
  }
  bool Concerns(const IEvent& event) const override {
    if (!event.Is(Profile::CharacterRankedUpEventName)) return true;
    const std::string* protoId = event.Read(Profile::CharacterRankedUpEventName);
    const CharacterManager::Character hero = Hero();
    return protoId && hero && *protoId == hero->ProtoID();
  }
  int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const override {
    return app.GetHeroRankUpController().CanUnlockCharacter(hero.ProtoID(), app.GetProfile());
  }
};

// The shards of the hero's next rank, once they are all there.
class CharacterRankUpBadgeInput final : public CharacterBadgeInput {
 public:
  using CharacterBadgeInput::CharacterBadgeInput;

 private:
  void Begin() override { CountOn({InventoryManager::InventoryLoadedEventName.name}); }
  int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const override {
    if (!hero.IsUnlocked() || hero.IsMaxRank()) return 0;
    const HeroRankUpController& ranks = app.GetHeroRankUpController();
    const int32_t needed = ranks.GetMaximumShards(hero.ProtoID(), app.GetProfile());
    return ranks.GetCurrentShards(hero.ProtoID(), app.GetProfile()) >= needed ? needed : 0;
  }
};

// Runs the badge that "characterDataFrom" names for every hero of a list, and adds up what each would show.
class CharacterChangesBadgeInput final : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    Teardown();
    const auto list = std::dynamic_pointer_cast<const CharacterListBadgeContext>(context);
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!list || !app) return;
    const auto ofOneHero = app->GetBadgeManager().GetBadgeDefinition(Args()["characterDataFrom"].Text());
    if (!ofOneHero) return;

    _outValueRange = ofOneHero->outputValueRange;
    const BadgeWrapper::OnChanged passOn(this, [this](BadgeWrapper&) { OnUpdated(); });
    for (const std::shared_ptr<CharacterInstance>& character : list->characters) {
      const auto hero = std::make_shared<CharacterBadgeContext>(character->ID());
      auto subBadge = std::make_unique<BadgeWrapper>(ofOneHero->inputs, hero, passOn);
      _subBadges.push_back(std::move(subBadge));
    }
  }

  void Teardown() override {
    for (std::unique_ptr<BadgeWrapper>& subBadge : std::exchange(_subBadges, {})) {
      subBadge->Teardown();
      Bin::Add(std::move(subBadge));
    }
  }

  int32_t Value() const override {
    int64_t sum = 0;
    for (const std::unique_ptr<BadgeWrapper>& subBadge : _subBadges)
      sum += Clamp(subBadge->Value(), _outValueRange);
    return ClampValue(sum);
  }

 private:
  std::vector<std::unique_ptr<BadgeWrapper>> _subBadges;
  BadgeDefinition::Range _outValueRange;
};

// Counts nothing; its range alone makes it a marker that is always there.
class CampaignsBadgeInput final : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

  int32_t Value() const override { return ClampValue(0); }
};

using HeroEvents = UIHeroProfileEvents;

// 1 while the player's experience items would bring the hero a level further.
class CharacterLevelUpBadgeInput final : public CharacterBadgeInput {
 public:
  using CharacterBadgeInput::CharacterBadgeInput;

 private:
  void Begin() override {
    CountOn({HeroEvents::LEVEL_UP_SHOPPINGCART_UPDATED, HeroEvents::LEVEL_UP_XP_APPLIED,
             InventoryManager::InventoryLoadedEventName.name});
  }
  int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const override {
    const HeroLevelUpUC& levels = app.GetHeroLevelUpController();
    return hero.IsUnlocked() && !levels.IsMaxLevel(hero.ProtoID()) &&
           levels.HasEnoughXPToCoverLevelUp(hero.ProtoID());
  }
};

// 1 while the hero's gear is ready for its next level.
class CharacterGearUpgradeBadgeInput final : public CharacterBadgeInput {
 public:
  using CharacterBadgeInput::CharacterBadgeInput;

 private:
  void Begin() override {
    CountOn({HeroGearController::GearLeveledUp.name, InventoryManager::InventoryLoadedEventName.name,
             HeroEvents::LEVEL_UP_SHOPPINGCART_UPDATED, HeroEvents::LEVEL_UP_XP_APPLIED,
             HeroEvents::GEAR_STATUS_UPDATED});
  }
  int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const override {
    return hero.IsUnlocked() && app.GetHeroGearController().CanLevelUpGear(hero.ProtoID(), app.GetProfile());
  }
};

// The upgrades of the hero's moves that could be had now, each track by itself.
class CharacterTalentPointsBadgeInput final : public CharacterBadgeInput {
 public:
  using CharacterBadgeInput::CharacterBadgeInput;

 private:
  void Begin() override {
    CountOn({HeroEvents::LEVEL_UP_XP_APPLIED_HERO_LEVELUP, Profile::TalentsUpdatedEventName.name});
  }
  int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const override {
    if (!hero.IsUnlocked()) return 0;
    int64_t count = 0;
    for (const auto& move : hero.MoveList()) {
      if (move->AbilityType == AbilityMoveType::Other && !move->IsPassive()) continue;
      for (const bool isAscension : {false, true})
        count +=
            app.GetSkillTreeController().CanPerformAndAffordMoveUpgrade(hero.ProtoID(), *move, isAscension);
    }
    return count;
  }
};

// 1 on a chapter of the story whose hard map is open and has not been visited. To set it up for the hard map
// is that visit.
class CampaignHardModeBadgeInput final : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    SetValue(0);
    const auto frame = std::dynamic_pointer_cast<const CampaignHardModeBadgeContext>(context);
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app || !frame || !frame->campaignProto || frame->campaignProto->Type != CampaignType::Normal) return;
    const CampaignPrototype& campaign = *frame->campaignProto;
    const CampaignMap* chapter = campaign.GetCampaignMapForMapID(frame->mapID);
    if (!chapter || chapter->HardMapID().empty()) return;

    ProfileData& player = app->GetProfile().ProfileData();
    const std::string visited = "SeenMap " + chapter->HardMapID();
    if (frame->mapID == chapter->HardMapID()) {
      player.TryMarkAsSeen(visited);
      return;
    }
    const auto index = static_cast<int32_t>(chapter - campaign.Maps.data());
    SetValue(app->GetCampaignManager().IsCampaignMapUnlocked(campaign, index, false) &&
             !player.HasSeen(visited));
  }
};

// 1 until the player has looked into the store today.
class StoreBadgeInput final : public CountingBadgeInput {
 public:
  using CountingBadgeInput::CountingBadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    CountOn({Profile::ProfileLoadedEventName.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override { return !app.GetStoreManagerV2().SeenStoreToday(); }
};

// How many players ask to join, as the alliance last said.
class AllianceRequestBadgeInput final : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    ListenTo({requestCountChanged.name});
    SetValue(OstrelApp::Instance()->GetAllianceController().GetAllianceCacheProfile().NumRequests());
  }

 private:
  static constexpr EventName<int32_t> requestCountChanged = AllianceCacheProfile::UpdateAllianceRequestValue;

  void OnEvent(const IEvent& event) override {
    const int32_t* count = event.Read(requestCountChanged);
    if (!count || *count == Value()) return;
    SetValue(*count);
    OnUpdated();
  }
};

// The letters that nobody has read: of the open tab, where the list of sources says so, or of all.
class UnreadInboxItemsBadgeInput final : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    using Category = InboxSettings::ItemCategory;
    _context = std::dynamic_pointer_cast<const UnreadInboxItemsBadgeContext>(context);
    _sources = Json::Converter::AsEnumList<DataSource>(Args()["dataSourcesInOrder"]);
    _messageTypes = OstrelApp::Instance()->GetGlobalConfig().inboxSettings.GetMessageTypesForCategories(
        Json::Converter::AsEnumList<Category>(Args()["categories"]));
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
    for (const DataSource source : _sources) {
      const std::optional<int32_t> count = CountIn(source);
      if (!count) continue;
      SetValue(*count);
      return OnUpdated();
    }
  }
  std::optional<int32_t> CountIn(DataSource source) const {
    if (source == DataSource::InboxManager)
      return OstrelApp::Instance()->GetInboxManager().GetUnreadMessagesCount(ServerTime::Now, _messageTypes);
    const InboxTab tab = source == DataSource::ActiveMailTab ? InboxTab::Mail : InboxTab::News;
    if (!_context || !InboxUIHub::IsOpen() || InboxUIHub::CurrentTab() != tab) return std::nullopt;
    const auto displayed = _context->GetDisplayedMessages();
    if (!displayed) return std::nullopt;
    return ClampValue(::InboxManager::GetUnreadMessagesCountIn(*displayed));
  }

  std::shared_ptr<const UnreadInboxItemsBadgeContext> _context;
  std::vector<DataSource> _sources;
  std::vector<InboxMessageType> _messageTypes;
};

// 1 while the community has news.
class KTPlayInboxItemsBadgeInput final : public CountingBadgeInput {
 public:
  using CountingBadgeInput::CountingBadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    CountOn({KTPlayManager::MessageReceived.name});
  }

 private:
  int64_t Count(OstrelApp& app) const override { return app.GetKTPlayManager().GetKTPlayMessageCount(); }
};

// 1 while a reward of the alliance's mission waits, and 1 for a mission that the player has not seen yet.
class UncollectedAllianceGoalsBadgeInput final : public BadgeInput {
 public:
  using BadgeInput::BadgeInput;

  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    ListenTo({AllianceMissionController::AllianceMissionsRefreshName.name});
    SetValue(Count());
  }

 private:
  int32_t Count() const {
    const OstrelApp& app = *OstrelApp::Instance();
    if (!app.GetAllianceController().GetAllianceCacheProfile().IsInAlliance()) return ClampValue(0);
    const AllianceMissionController& missions = app.GetAllianceMissionController();
    return ClampValue(int64_t{missions.HasUnclaimedGoal()} + !missions.HasSeenNewMissions());
  }
  void OnEvent(const IEvent&) override {
    if (Count() == Value()) return;
    SetValue(Count());
    OnUpdated();
  }
};

}  // namespace

std::unique_ptr<BadgeInput> BadgeInputFactory::CreateBadgeInput(
    const BadgeDefinition::Input& inputDefinition) {
  const Json::Value& args = inputDefinition.args;
  switch (inputDefinition.type) {
    case BadgeInputType::LoginRewards:
      return std::make_unique<LoginRewardsBadgeInput>(args);
    case BadgeInputType::CharacterUnlockable:
      return std::make_unique<CharacterUnlockableBadgeInput>(args);
    case BadgeInputType::CharacterRankUp:
      return std::make_unique<CharacterRankUpBadgeInput>(args);
    case BadgeInputType::CharacterChanges:
      return std::make_unique<CharacterChangesBadgeInput>(args);
    case BadgeInputType::Campaigns:
      return std::make_unique<CampaignsBadgeInput>(args);
    case BadgeInputType::Missions:
      return std::make_unique<MissionsBadgeInput>(args);
    case BadgeInputType::CharacterLevelUp:
      return std::make_unique<CharacterLevelUpBadgeInput>(args);
    case BadgeInputType::CharacterGearUpgrade:
      return std::make_unique<CharacterGearUpgradeBadgeInput>(args);
    case BadgeInputType::CharacterTalentPoints:
      return std::make_unique<CharacterTalentPointsBadgeInput>(args);
    case BadgeInputType::LiveEvents:
      return std::make_unique<LiveEventsBadgeInput>(args);
    case BadgeInputType::CampaignHardMode:
      return std::make_unique<CampaignHardModeBadgeInput>(args);
    case BadgeInputType::AllianceRequests:
      return std::make_unique<AllianceRequestBadgeInput>(args);
    case BadgeInputType::KTPlayInboxItems:
      return std::make_unique<KTPlayInboxItemsBadgeInput>(args);
    case BadgeInputType::UnreadInboxItems:
      return std::make_unique<UnreadInboxItemsBadgeInput>(args);
    case BadgeInputType::Store:
      return std::make_unique<StoreBadgeInput>(args);
    case BadgeInputType::UncollectedAllianceGoals:
      return std::make_unique<UncollectedAllianceGoalsBadgeInput>(args);
    default:
      return std::make_unique<BadgeInput>(args);
  }
}
