#include "game/combat/view/ChracterLoadingText.h"

#include "engine/base/Clock.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "game/ui/kit/floating/FloatersUIController.h"

static const Json::Registered<ChracterLoadingText> registered;

void ChracterLoadingText::Describe(Type<ChracterLoadingText>& type) {
  type.Base<Component>();
  JSON_FIELDS(ChracterLoadingText, UILoadingPrefab);
}

void ChracterLoadingText::OnCreated() {
  _began = Clock::Time();
}

// Time also counts while the object is switched off.
void ChracterLoadingText::OnFrame() {
  constexpr double patience = 3;
  if (Clock::Time() - _began <= patience || _text || !Owner().Parent()) return;
  const Ref<FloatersUIController> floaters = World::FindFirst<FloatersUIController>();
  if (!floaters || !UILoadingPrefab || !UILoadingPrefab->Root().GetInTree<Label>()) return;
  _text = Object::Copy(UILoadingPrefab->Root());
  _floaterID = floaters->BindFloaterToObject(
      &Owner(), _text, static_cast<int32_t>(FloatersUIController::FloaterType::FloatingText), false);
}

void ChracterLoadingText::OnDestroyed() {
  const Ref<FloatersUIController> floaters = _floaterID ? World::FindFirst<FloatersUIController>() : nullptr;
  if (floaters) floaters->UnbindFloater(*_floaterID);
  Object::Destroy(_text);
}
