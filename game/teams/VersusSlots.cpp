#include "game/teams/VersusSlots.h"

#include "engine/toolkit/Tweens.h"
#include "game/battle/VersusScreenParams.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/teams/VersusUIController.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<VersusSlots> registered;

namespace {

void PopIn(Object& card) {
  const Vec3 size = card.LocalScale();
  card.SetLocalScale(size * 0.8f);
  TweenScale::Begin(card, 0.2f, size).method = TweenMethod::CubicOut;
}

}  // namespace

void VersusSlots::Describe(Type<VersusSlots>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusSlots, playerIconNodes, playerIconHighlithedNodes);
}

std::vector<Ref<HeroPickerItemController>> VersusSlots::Cards() const {
  std::vector<Ref<HeroPickerItemController>> cards;
  for (const Ref<Widget>& node : playerIconNodes)
    cards.push_back(node->Owner().GetInTree<HeroPickerItemController>());
  return cards;
}

void VersusSlots::ShowSuperteam(const TeamScreens::Slots& team, const VersusScreenParams& battle) {
  for (; playerIconNodes.size() > team.size(); playerIconNodes.pop_back())
    playerIconNodes.back()->Owner().Parent()->SetActive(false);
  const auto cards = Cards();
  for (size_t slot = 0; slot < cards.size(); ++slot) {
    const auto& hero = team.at(slot);
    playerIconHighlithedNodes.at(slot)->SetActive(std::cmp_equal(slot, TeamScreens::FirstFreeSlot(team)));
    if (!hero) {
      FrameworkHelpers::ClearChildrenUnderRootObject(playerIconNodes[slot]->Owner());
    } else if (!cards[slot] || cards[slot]->CharacterID() != hero->ID()) {
      ShowHero(slot, *hero, battle);
    }
  }
}

void VersusSlots::ShowHero(size_t slot, CharacterInstance& hero, const VersusScreenParams& battle) {
  // The large card has no bars for the wounds of the long table.
  const bool isLarge = slot == 0 && AspectRatio::GetAspectRatio() == AspectRatio::Ratio::r_20_9 &&
                       battle.campaignType != CampaignType::SurvivalMode;
  const Ref<HeroPickerItemController> card = HeroPickerItemController::Place(
      isLarge ? Files::heroPrefab_125 : Files::heroPrefab_95, *playerIconNodes[slot], hero);
  if (App().GetVersusUIController().CharacterMeetsCriteria(hero, battle.scriptedBattleID)) {
    card->SetCharacterPickerModifier(hero, battle);
  } else {
    card->addRedWarning();
  }
  card->SetTapActions({this, [this, id = hero.ID()] { onTapped(id); }});
  PopIn(card->Owner());
}
