// The badges for heroes.
#include "engine/base/Bin.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/UIHeroProfileEvents.h"
#include "game/heroes/gear/HeroGearController.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/badges/BadgeManager.h"
#include "game/ui/kit/badges/BadgeWrapper.h"
#include "game/ui/kit/badges/CountingBadgeInput.h"

namespace {

using HeroEvents = UIHeroProfileEvents;

// Counts for the hero of its context; 0 if there is no such hero.
class CharacterBadgeInput : public CountingBadgeInput {
 public:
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
  virtual void Begin() = 0;  // must call CountOn
  virtual int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const = 0;

  int64_t Count(OstrelApp& app) const final {
    const CharacterManager::Character hero = Hero();
    return hero ? CountFor(*hero, app) : 0;
  }

  std::shared_ptr<const CharacterBadgeContext> _context;
};

// 1 while the player has all shards that it takes to unlock the hero.
class CharacterUnlockableBadgeInput final : public CharacterBadgeInput {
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

// How many shards the hero's next rank takes, once the player has them all.
class CharacterRankUpBadgeInput final : public CharacterBadgeInput {
 private:
  void Begin() override { CountOn({InventoryManager::InventoryLoadedEventName.name}); }
  int64_t CountFor(const CharacterInstance& hero, OstrelApp& app) const override {
    if (!hero.IsUnlocked() || hero.IsMaxRank()) return 0;
    const HeroRankUpController& ranks = app.GetHeroRankUpController();
    const int32_t needed = ranks.GetMaximumShards(hero.ProtoID(), app.GetProfile());
    return ranks.GetCurrentShards(hero.ProtoID(), app.GetProfile()) >= needed ? needed : 0;
  }
};

// 1 while the player's experience items are enough for the hero's next level.
class CharacterLevelUpBadgeInput final : public CharacterBadgeInput {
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

// How many upgrades of the hero's moves can be bought now. The two tracks of a move count separately.
class CharacterTalentPointsBadgeInput final : public CharacterBadgeInput {
 private:
  void Begin() override {
    CountOn({HeroEvents::LEVEL_UP_XP_APPLIED_HERO_LEVELUP, Profile::TalentsUpdatedEventName.name,
             Profile::ProfileLoadedEventName.name});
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

// Runs the badge that "characterDataFrom" names for every hero of a list, and adds up the results.
class CharacterChangesBadgeInput final : public BadgeInput {
 public:
  static void Describe(Type<CharacterChangesBadgeInput>& type) {
    type.Base<BadgeInput>();
    JSON_FIELDS(CharacterChangesBadgeInput, characterDataFrom);
  }
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    Teardown();
    const auto list = std::dynamic_pointer_cast<const CharacterListBadgeContext>(context);
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!list || !app) return;
    const auto ofOneHero = app->GetBadgeManager().GetBadgeDefinition(characterDataFrom);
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
  BadgeId characterDataFrom;
  std::vector<std::unique_ptr<BadgeWrapper>> _subBadges;
  BadgeDefinition::Range _outValueRange;
};

const Json::Registered<CharacterUnlockableBadgeInput> characterUnlockable;
const Json::Registered<CharacterRankUpBadgeInput> characterRankUp;
const Json::Registered<CharacterLevelUpBadgeInput> characterLevelUp;
const Json::Registered<CharacterGearUpgradeBadgeInput> characterGearUpgrade;
const Json::Registered<CharacterTalentPointsBadgeInput> characterTalentPoints;
const Json::Registered<CharacterChangesBadgeInput> characterChanges;

}  // namespace
