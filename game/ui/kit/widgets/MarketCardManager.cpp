#include "game/ui/kit/widgets/MarketCardManager.h"

#include "engine/objects/Layers.h"
#include "engine/objects/Layout.h"
#include "game/cellar/LoggingManager.h"
#include "game/render/motion/CharacterAnimationController.h"

namespace {

const Json::Registered<MarketCardManager> registered;

Ref<MarketCardManager> instance;

}  // namespace

void MarketCardManager::Describe(Type<MarketCardManager>& type) {
  type.Base<Component>();
}

Ref<MarketCardManager> MarketCardManager::Instance() {
  if (!instance) instance = &Object::Create("MarketCardManager")->Add<MarketCardManager>();
  return instance;
}

Ref<MarketCardManager> MarketCardManager::DirectInstance() {
  return instance;
}

Ref<MarketCard> MarketCardManager::Aquire(const Ref<Template>& figure, Quat rotation, Ref<Object> parent) {
  if (_free.empty()) {
    _marketCards.push_back(std::make_unique<MarketCard>());
    _free.emplace_back(_marketCards.back().get());
  }
  const Ref<MarketCard> card = _free.back();
  _free.pop_back();
  if (!figure) {
    LoggingManager::LogError("Unable to load object in market card");
    return card;
  }
  if (!parent) parent = &Owner();
  const Ref<Object> object = Object::Copy(figure->Root(), parent);
  object->SetLocalPlace(Vec3(0), rotation, Vec3(1));
  object->SetLayerOfTree(Layers::UI);
  auto& controller = object->Add<CharacterAnimationController>();
  controller.Load();
  controller.ForceAction(AnimationAction::IdleHeroic);
  card->_targetObject = object;
  return card;
}

void MarketCardManager::Release(MarketCard& card) {
  Object::Destroy(card._targetObject);
  _free.emplace_back(&card);
}
