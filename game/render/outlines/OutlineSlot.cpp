#include "game/render/outlines/OutlineSlot.h"

#include "game/render/Body.h"
#include "game/render/outlines/OutlineSlotManager.h"

static const Json::Registered<OutlineSlot> registered;

void OutlineSlot::Describe(Type<OutlineSlot>& type) {
  type.Base<Component>();
  type.Field("outlineColor", &OutlineSlot::outlineColor);
}

void OutlineSlot::OnCreated() {
  _renderers = Body::Of(Owner());
  std::erase_if(_renderers,
                [](const Ref<Renderer>& renderer) { return renderer->Owner().Tag() == "DontOutline"; });
}

void OutlineSlot::OnSwitchedOn() {
  if (const Ref<OutlineSlotManager> manager = OutlineSlotManager::Instance()) manager->AddOutlineSlot(*this);
}

void OutlineSlot::OnSwitchedOff() {
  if (const Ref<OutlineSlotManager> manager = OutlineSlotManager::Instance())
    manager->RemoveOutlineSlot(*this);
}

void OutlineSlot::OnSeen() {
  if (On()) OnSwitchedOn();
}
