#include "game/teams/VersusHeroList.h"

#include "game/alliance/AllianceMissionController.h"
#include "game/arena/BonusPvPCharacterScheduleManager.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/profile/Profile.h"
#include "game/teams/VersusTutorial.h"
#include "game/teams/VersusUIController.h"
#include "game/ui/kit/cards/HeroList.h"

namespace {

// A hero, with everything that decides about the place in the list. It is calculated only once.
struct Offer {
  std::shared_ptr<CharacterInstance> hero;
  bool canUnlock = false;
  bool hasFallen = false;
  int32_t missingShards = 0;
  bool isRequired = false;        // by the mission of the player's alliance
  std::vector<bool> merits = {};  // the most important first
};

SuperteamInstance::Characters CandidatesFor(const VersusScreenParams& battle) {
  const std::string& battleId = battle.scriptedBattleID;
  const VersusUIController& rules = App().GetVersusUIController();
  const CharacterManager& characters = App().GetProfile().CharacterManager();
  SuperteamInstance::Characters heroes = characters.OwnedCharacters();
  const std::vector<std::string> strangers = battle.campaignType == CampaignType::SurvivalMode
                                                 ? std::vector<std::string>()
                                                 : rules.GetAllowedCharactersIDForBattle(battleId);
  for (const std::vector<std::string>& others :
       {strangers, App().GetHeroRankUpController().GetUnlockableProtos()}) {
    for (const std::string& id : others) {
      if (!CharacterManager::GetCharacterByProtoId(id, heroes))
        heroes.push_back(characters.GetCharacterByProtoId(id));
    }
  }
  std::erase_if(heroes, [&](const auto& hero) { return !rules.CharacterMeetsRestrictions(*hero, battleId); });
  return heroes;
}

Offer OfferOf(const std::shared_ptr<CharacterInstance>& hero, const VersusScreenParams& battle,
              bool hasFallen) {
  const std::string& battleId = battle.scriptedBattleID;
  Profile& player = App().GetProfile();
  const HeroRankUpController& ranks = App().GetHeroRankUpController();
  const std::string& id = hero->ProtoID();
  bool hasBuff = false, hasDebuff = false;
  player.OutpostManager().CharacterHasStageModifier(*hero, battleId, hasBuff, hasDebuff);

  Offer offer{.hero = hero, .canUnlock = ranks.CanUnlockCharacter(id, player), .hasFallen = hasFallen};
  offer.isRequired =
      App().GetAllianceMissionController().IsRequired(id, battle.campaignType, battle.meetsHeroicCheck);
  offer.missingShards = ranks.GetMaximumShards(id, player) - ranks.GetCurrentShards(id, player);
  offer.merits = {VersusTutorial::IsToBeSwappedIn(id, battleId),
                  offer.canUnlock,
                  !hasFallen,
                  App().GetVersusUIController().CharacterMeetsRequirements(*hero, battleId),
                  hasBuff && offer.isRequired,
                  hasBuff,
                  offer.isRequired,
                  player.CharacterManager().OwnsCharacter(id),
                  App().GetBonusPvPCharacterScheduleManager().IsBonusCharacter(battleId, id),
                  hasBuff && !hasDebuff,
                  hasBuff == hasDebuff};
  return offer;
}

bool SortCharacter(const Offer& x, const Offer& y) {
  if (x.merits != y.merits) return x.merits > y.merits;
  return x.canUnlock ? x.missingShards < y.missingShards : HeroList::ComesBefore(*x.hero, *y.hero);
}

}  // namespace

void VersusHeroList::Populate(HeroList& list, const VersusScreenParams& battle,
                              const Action<const std::string&>& onPicked, IsFallen isFallen) {
  const std::string& battleId = battle.scriptedBattleID;
  std::vector<Offer> offers;
  for (const auto& hero : CandidatesFor(battle))
    offers.push_back(OfferOf(hero, battle, isFallen && isFallen(*hero)));
  std::ranges::stable_sort(offers, SortCharacter);

  list.Clear();
  for (const Offer& offer : offers) {
    CharacterInstance& hero = *offer.hero;
    const Ref<HeroPickerItemController> card = list.Add(hero);
    card->SetCharacterPickerModifier(hero, battle);
    if (offer.canUnlock) continue;
    const bool mayJoin = hero.IsUnlocked() && !offer.hasFallen &&
                         App().GetVersusUIController().CharacterMeetsCriteria(hero, battleId);
    card->SetDesaturated(!mayJoin);
    if (mayJoin) card->SetTapActions([onPicked, id = hero.ID()] { onPicked(id); });
  }
}
