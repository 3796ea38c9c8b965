#include "game/bot/OtherSmokeStates.h"

#include "engine/base/Random.h"
#include "engine/objects/World.h"
#include "engine/toolkit/TextInput.h"
#include "game/alliance/chat/ChatHub.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/events/EventCardHubV2.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/store/ButtonTab.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

using Status = ISmokeToolState::TransitionStatus;

namespace {

using Card = HeroPickerItemController;

// The cards of heroes that the player owns.
std::vector<Ref<Card>> CardsInLibrary() {
  const auto library = World::FindFirst<HeroLibraryHub>();
  std::vector<Ref<Card>> cards;
  if (library) cards = library->Owner().GetAllInTree<Card>();
  std::erase_if(cards, [](const Ref<Card>& card) { return card->CharacterID().empty(); });
  return cards;
}

}  // namespace

Status YearbookSmokeState::GoToHeroProfile() {
  const std::vector<Ref<Card>> cards = CardsInLibrary();
  if (cards.empty()) return Status::Failed;
  const Ref<Card> card = cards[Random::Range(0, static_cast<int32_t>(cards.size()))];
  card->onClickAction({card->CharacterID()});
  return ForceSmokeState("HeroProfileSmokeState");
}

Status YearbookSmokeState::GoToHeroProfileForId(Text characterId) {
  if (!World::FindFirst<HeroLibraryHub>()) return Status::Failed;
  const std::vector<Ref<Card>> cards = CardsInLibrary();
  const auto card = std::ranges::find(cards, characterId,
                                      [](const Ref<Card>& of) { return of->GetCharacterPrototypeID(); });
  if (card != cards.end()) (*card)->onClickAction({(*card)->CharacterID()});
  return ForceSmokeState("HeroProfileSmokeState");
}

// Works even if there is a pop-up.
Status HeroProfileSmokeState::GoToHome() {
  const auto topBar = World::FindFirst<UITopBarHub>();
  if (!topBar) return Status::Failed;
  topBar->OnHomeButtonClicked();
  return ForceSmokeState("SkyholmSmokeState");
}

// Uses the last card with that name.
Status HeroChallengeSmokeState::GoToLiveChallenge(Text cardName) {
  std::vector<Ref<EventCardHubV2>> cards = World::FindAll<EventCardHubV2>();
  std::erase_if(cards, [&](const Ref<EventCardHubV2>& card) { return card->Owner().Name() != cardName; });
  if (cards.empty() || !cards.back()->ClickGoButton()) return Status::Failed;
  return ForceSmokeState("CampaignMapSmokeState");
}

Status ChatSmokeState::SendChat(Text message) {
  const auto chat = World::FindFirst<ChatHub>();
  const Ref<Object> line = chat ? chat->Owner().FindChild("View/Input") : nullptr;
  const Ref<TextInput> input = line ? line->Get<TextInput>() : nullptr;
  if (!input) return Status::Failed;
  input->SetValue(message);
  input->Submit();
  return Status::Complete;
}

Status StoreSmokeState::PurchaseEnergy() {
  StoreManagerV2& store = App().GetStoreManagerV2();
  const auto offers = store.GetProductsByType(StoreProductType::Energy);
  const auto offer = std::ranges::find_if(offers, [](const auto& sold) { return sold->IsIAP(); });
  if (offer == offers.end()) return Status::Failed;
  store.PurchaseOffer(*offer, true);
  return Status::Complete;
}

Status StoreSmokeState::GoToRandomStoreTab() {
  const std::vector<Ref<ButtonTab>> tabs = World::FindAll<ButtonTab>();
  if (tabs.empty()) return Status::Failed;
  tabs[Random::Range(0, static_cast<int32_t>(tabs.size()))]->HandleClick();
  return Status::Complete;
}
