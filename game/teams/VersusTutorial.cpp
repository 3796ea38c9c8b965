#include "game/teams/VersusTutorial.h"

#include "engine/toolkit/Sprite.h"
#include "game/battle/OutpostManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/profile/Profile.h"
#include "game/teams/VersusSlots.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/cards/HeroList.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"

using namespace TeamScreens;
using Card = HeroPickerItemController;

namespace {

constexpr int32_t maxAssignedCharactersForFTUE = 2;

ProfileData& Seen() {
  return App().GetProfile().ProfileData();
}

bool IsAtSwap() {
  return App().GetGlobalConfig().enableFTUE && Seen().HasSeen(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded) &&
         !Seen().HasSeen(FTUESeenFlags::FTUEExtraZelbruntSwapEnd);
}

void Say(const std::string& message, PivotPoint anchor) {
  ImportantFTUEUIController::Show(message, anchor, UILayerEnums::ConfirmationLayer, false);
}

void FallSilent() {
  App().GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
}

void PointAt(const Card& card, const char* name, Action<> onClicked) {
  UIHighlightController::PointAt(card.bottomBorder->Owner(), name, UILayerEnums::DefaultPopupLayer,
                                 {.clickCallback = std::move(onClicked)});
}

// The new hero must not be weaker, nor of another class: most players would lose their only healer.
bool CanReplace(const Card& guest, const Card& last) {
  const CharacterManager& heroes = App().GetProfile().CharacterManager();
  const auto one = heroes.GetCharacterByProtoId(guest.GetCharacterPrototypeID());
  const auto other = heroes.GetCharacterByProtoId(last.GetCharacterPrototypeID());
  return one->GetDamageType() == other->GetDamageType() && one->GetPower() >= other->GetPower();
}

void GuideFirstTeam(const HeroList& list, int64_t heroes, bool isFull,
                    const Action<const std::string&>& add) {
  if (heroes > maxAssignedCharactersForFTUE || isFull) {
    Seen().TryMarkAsTempSeen("FTUE_ClickAttackButtonFirstBattle");
    App().GetFTUEManager().TriggerEvent("FirstAttackView");
    return;
  }
  const std::vector<Ref<Card>> cards = list.ShownCards();
  const auto owned =
      std::ranges::find_if(cards, [](const Ref<Card>& card) { return !card->CharacterID().empty(); });
  if (owned == cards.end()) return;
  heroes == 0 ? Say(T("ftue_popupwindow_assemble_team"), PivotPoint::Center) : FallSilent();
  PointAt(**owned, "SuperTeamBuildingButton", [add, id = (*owned)->CharacterID()] { add(id); });
}

void GuideDeselect(const Card& last, const Action<const std::string&>& remove) {
  Say(T("ftue_deselect_hero_message"), PivotPoint::Top);
  Seen().TryMarkAsTempSeen("FTUE_DeselectHeroForSwap");
  PointAt(last, "SuperTeamDeleselectHero", [remove, id = last.CharacterID()] {
    FallSilent();
    remove(id);
  });
}

void GuideSwapIn(const Card& won, const Action<const std::string&>& add) {
  Say(T("ftue_popupwindow_assemble_team"), PivotPoint::Center);
  Seen().TryMarkAsTempSeen("FTUE_AddHeroAfterSwap");
  PointAt(won, "SuperTeamBuildingButton", [add, id = won.CharacterID()] {
    Seen().TryMarkAsSeen(FTUESeenFlags::FTUEExtraZelbruntSwapEnd);
    add(id);
    FallSilent();
  });
}

}  // namespace

bool VersusTutorial::IsToBeSwappedIn(const std::string& protoId, const std::string& battleId) {
  if (protoId != KnownIds::Current().storyHero || !IsAtSwap()) return false;
  Profile& player = App().GetProfile();
  bool hasBuff = false, hasDebuff = false;
  player.OutpostManager().CharacterHasStageModifier(*player.CharacterManager().GetCharacterByProtoId(protoId),
                                                    battleId, hasBuff, hasDebuff);
  return !hasDebuff;
}

void VersusTutorial::Guide(const HeroList& list, const VersusSlots& slots, const std::string& battleId,
                           const Action<const std::string&>& add) {
  if (!App().GetGlobalConfig().enableFTUE) return;
  const std::vector<Ref<Card>> team = slots.Cards(), offered = list.ShownCards();
  const int64_t heroes = std::ranges::count_if(team, [](const Ref<Card>& card) { return card != nullptr; });
  if (!Seen().HasSeen(FTUESeenFlags::Campaign))
    return GuideFirstTeam(list, heroes, heroes == std::ssize(team), add);

  const auto won = std::ranges::find_if(offered, [&](const Ref<Card>& card) {
    return IsToBeSwappedIn(card->GetCharacterPrototypeID(), battleId);
  });
  if (won == offered.end()) return;
  if (heroes < std::ssize(team)) return GuideSwapIn(**won, add);
  if (CanReplace(**won, *team.back())) return GuideDeselect(*team.back(), slots.onTapped);
  // The team is good enough, so the tutorial leaves it to the player whom to replace, and with whom.
  Say(T("ftue_guest_asks"), PivotPoint::Top);
  Seen().TryMarkAsSeen(FTUESeenFlags::FTUEExtraZelbruntSwapEnd);
}
