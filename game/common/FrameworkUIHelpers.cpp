#include "game/common/FrameworkUIHelpers.h"

#include "engine/device/Culture.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"

namespace {

Ref<Object> FindChild(const Ref<Object>& object, const std::string& childName) {
  if (!object) {
    LoggingManager::LogWarning("FrameworkUIHelper (SetText): The parent gameObject is null");
    return nullptr;
  }
  const Ref<Object> child = object->FindChild(childName);
  if (!child) {
    std::string text = "FrameworkUIHelper (SetText): No child find with the name ";
    text += childName;
    text += " under this gameObject ";
    text += object->Name();
    LoggingManager::LogWarning(text);
  }
  return child;
}

void WarnOfMissing(const char* kind, const Object& object) {
  std::string text = "FrameworkUIHelper(SetText): No ";
  text += kind;
  text += " find on this gameObject ";
  text += object.Name();
  LoggingManager::LogWarning(text);
}

}  // namespace

Ref<Object> FrameworkUIHelpers::InstantiateUIPrefabObject(const Object& prefab,
                                                          const Ref<Component>& parent) {
  const Ref<Object> copy = Object::Copy(prefab, parent ? Ref<Object>(&parent->Owner()) : nullptr);
  copy->ResetLocalPlace();
  if (const auto* widget = dynamic_cast<const Widget*>(parent.Get()))
    Widget::AddDepth(*copy, widget->Depth());
  return copy;
}

void FrameworkUIHelpers::EnforcePanel(Object& object) {
  if (object.Get<Panel>()) return;
  if (const Ref<Widget> widget = object.Get<Widget>()) Object::Destroy(Ref<Component>(widget));
  object.Add<Panel>();
}

int32_t FrameworkUIHelpers::GetWidgetDepth(const Object& target) {
  const Ref<Panel> panel = target.GetInParents<Panel>();
  return panel ? panel->Depth() : 0;
}

void FrameworkUIHelpers::SetUIEnabledOnChildrenUnderRootObject(Object& host, bool value,
                                                               bool interactionOnly) {
  for (const std::unique_ptr<Object>& child : host.Children()) {
    const Ref<Widget> widget = child->Get<Widget>();
    if (widget && !interactionOnly) widget->SetEnabled(value);
    if (const Ref<BoxCollider> collider = child->Get<BoxCollider>()) collider->SetEnabled(value);
    SetUIEnabledOnChildrenUnderRootObject(*child, value, interactionOnly);
  }
}

void FrameworkUIHelpers::SetText(const Ref<Object>& object, const std::string& childName,
                                 const std::string& text) {
  const Ref<Object> child = FindChild(object, childName);
  if (!child) return;
  const Ref<Label> label = child->Get<Label>();
  if (!label) return WarnOfMissing("label", *object);
  label->SetText(text);
}

void FrameworkUIHelpers::SetSprite(const Ref<Object>& object, const std::string& childName,
                                   const std::string& spriteName) {
  const Ref<Object> child = FindChild(object, childName);
  if (!child) return;
  const Ref<Sprite> sprite = child->Get<Sprite>();
  if (!sprite) return WarnOfMissing("sprite", *object);
  sprite->SetSpriteName(spriteName);
}

std::string FrameworkUIHelpers::LocalizePrice(const LocalizationManager& loc, int64_t value) {
  const auto shortened = [&](int64_t unit, const char* suffix) {
    const std::string number =
        value % unit == 0 ? Culture::Format(value / unit)
                          : Culture::Format(static_cast<float>(value) / static_cast<float>(unit), "N1");
    return number + loc.T(suffix);
  };
  if (value >= 1'000'000) return shortened(1'000'000, "tf_million");
  if (value >= 1'000) return shortened(1'000, "tf_thousand");
  return Culture::Format(value);
}
