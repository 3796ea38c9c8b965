#include "game/store/StoreCellManager.h"

#include "engine/objects/References.h"
#include "game/store/StoreCardHub.h"

static const Json::Registered<StoreCellContainer> registeredContainer;
static const Json::Registered<StoreCellManager> registered;

void StoreCellContainer::Describe(Type<StoreCellContainer>& type) {
  type.Base<Component>();
  type.Field("cards", &StoreCellContainer::cards);
}

bool StoreCellContainer::AddCard(const Offer& offer) {
  if (Available() < 1) return false;
  StoreCardHub& card = *cards[_count++];
  card.Owner().SetName(offer->id);
  card.SetupCard(offer);
  for (size_t i = 0; i < cards.size(); ++i) cards[i]->Owner().SetActive(static_cast<int32_t>(i) < _count);
  return true;
}

void StoreCellContainer::Teardown() {
  for (int32_t i = 0; i < _count; ++i) cards[i]->Teardown();
}

void StoreCellManager::Describe(Type<StoreCellManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(StoreCellManager, featuredTemplate, regularTemplate);
}

// A large card after small ones begins a new column, and so does a small card after large ones.
void StoreCellManager::AddCard(Object& parent, const Offer& offer) {
  const bool fits =
      !_containers.empty() && _containers.back()->Available() > 0 && offer->featured == _lastCardWasFeatured;
  if (!fits) {
    const Ref<StoreCellContainer> original = offer->featured ? featuredTemplate : regularTemplate;
    const Ref<Object> copy = Object::Copy(original->Owner(), &parent);
    copy->SetName("Container " + std::to_string(_containers.size()) +
                  (offer->featured ? " (Featured)" : " (Regular)"));
    copy->SetActive(true);
    _containers.push_back(copy->Get<StoreCellContainer>());
  }
  _containers.back()->AddCard(offer);
  _lastCardWasFeatured = offer->featured;
}

void StoreCellManager::Clear() {
  for (const Ref<StoreCellContainer>& container : std::exchange(_containers, {})) {
    if (!container) continue;
    container->Teardown();
    Object::Destroy(&container->Owner());
  }
}
