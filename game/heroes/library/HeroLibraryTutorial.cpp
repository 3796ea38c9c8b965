#include "game/heroes/library/HeroLibraryTutorial.h"

#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"

namespace {

using Card = HeroPickerItemController;
using Cards = std::vector<Ref<Card>>;

void PointAt(const Card& card, const char* seenFlag, Action<> onClicked) {
  App().GetProfile().ProfileData().TryMarkAsTempSeen(seenFlag);
  UIHighlightController::PointAt(card.bottomBorder->Owner(), "CharacterUnlockButton",
                                 UILayerEnums::DefaultPopupLayer,
                                 {.size = Vec2(200), .clickCallback = std::move(onClicked)});
}

Ref<Card> CardOf(const Cards& cards, std::string_view protoId) {
  const auto found = std::ranges::find(cards, protoId, [](const Ref<Card>& card) -> const std::string& {
    return card->GetCharacterPrototypeID();
  });
  return found == cards.end() ? nullptr : *found;
}

void GuideFirstUnlock(const Cards& cards) {
  const auto ready =
      std::ranges::find_if(cards, [](const Ref<Card>& card) { return card->IsReadyToUnlock(); });
  if (ready == cards.end()) return;
  const Ref<Card> card = *ready;
  PointAt(*card, "FTUE_ClickFirstHeroUnlockButton",
          {card.Get(), [card] {
             card->OnTapToUnlockClicked();
             App().GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
           }});
  ImportantFTUEUIController::Show(T("ftue_popupwindow_unlock_corvanth"), PivotPoint::Top,
                                  UILayerEnums::BloopLayer, false);
}

// Does not point at a hero whose shards are still missing. If the hero is unlocked already, the lesson ends.
void GuideStoryHero(const Ref<Card>& card) {
  if (card && card->CharacterID().empty()) {
    if (card->IsReadyToUnlock())
      PointAt(*card, "FTUE_ClickUnlockZelbrunt", {card.Get(), &Card::OnTapToUnlockClicked});
  } else {
    App().GetFTUEManager().TriggerEvent(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded);
  }
}

}  // namespace

void HeroLibraryTutorial::Guide(const Cards& cards) {
  if (!App().GetGlobalConfig().enableFTUE) return;
  const KnownIds& ids = KnownIds::Current();
  const ProfileData& player = App().GetProfile().ProfileData();
  const bool isOver = player.HasSeen(FTUESeenFlags::FTUEEnd);
  if (!isOver && !player.HasSeen(FTUESeenFlags::CharacterUnlock)) return GuideFirstUnlock(cards);

  if (isOver || player.HasSeen(FTUESeenFlags::Gear)) {
    const bool isTime = player.HasSeen(FTUESeenFlags::FTUEExtraZelbruntEnded) &&
                        !player.HasSeen(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded);
    if (!isTime) return;
    return GuideStoryHero(CardOf(cards, ids.storyHero));
  }
  if (const Ref<Card> learner = CardOf(cards, ids.firstLearner))
    PointAt(*learner, "FTUE_ClickOnHeroForUpgrades", {learner.Get(), &Card::OnIconClicked});
}
