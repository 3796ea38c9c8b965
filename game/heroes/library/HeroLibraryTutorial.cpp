#include "game/heroes/library/HeroLibraryTutorial.h"

#include "engine/toolkit/Sprite.h"
#include "game/app/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/HeroScreens.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/ImportantFTUEUIController.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/widgets/UIHighlightController.h"

using namespace HeroScreens;

namespace {

using Card = HeroPickerItemController;
using Cards = std::vector<Ref<Card>>;

constexpr std::string_view wonHero = "proto_gorlisund_s", firstLearner = "proto_orvalis_b";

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

}  // namespace

void HeroLibraryTutorial::Guide(const Cards& cards) {
  if (!App().GetGlobalConfig().enableFTUE) return;
  const ProfileData& player = App().GetProfile().ProfileData();
  const bool isOver = player.HasSeen(FTUESeenFlags::FTUEEnd);
  if (!isOver && !player.HasSeen(FTUESeenFlags::CharacterUnlock)) return GuideFirstUnlock(cards);

  if (isOver || player.HasSeen(FTUESeenFlags::Gear)) {
    const bool isTime = player.HasSeen(FTUESeenFlags::FTUEExtraZelbruntEnded) &&
                        !player.HasSeen(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded);
    if (!isTime) return;
    if (const Ref<Card> won = CardOf(cards, wonHero)) {
      PointAt(*won, "FTUE_ClickUnlockZelbrunt", {won.Get(), &Card::OnTapToUnlockClicked});
    } else {
      App().GetFTUEManager().TriggerEvent(FTUESeenFlags::FTUEExtraUnlockZelbruntEnded);
    }
    return;
  }
  if (const Ref<Card> learner = CardOf(cards, firstLearner))
    PointAt(*learner, "FTUE_ClickOnHeroForUpgrades", {learner.Get(), &Card::OnIconClicked});
}
