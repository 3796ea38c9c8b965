#include "game/combat/view/CombatTextPlayer.h"

#include "engine/content/Resources.h"
#include "engine/device/Preferences.h"
#include "engine/objects/Layout.h"
#include "game/cellar/Files.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/ui/kit/floating/FloatingCombatTextController.h"

static const Json::Registered<CombatTextPlayer> registered;

CombatTextManager::CombatTextManager()
    : _floaterPrefab(Resources::Load<Template>(Files::floatingCombatTextPrefabName)) {}

CombatTextManager::~CombatTextManager() {
  Object::Destroy(_container);
}

Ref<FloatingCombatTextController> CombatTextManager::CreateFloater() const {
  return _floaterPrefab ? Object::Copy(_floaterPrefab->Root())->Get<FloatingCombatTextController>() : nullptr;
}

Object& CombatTextManager::GetObject() {
  if (!_container) _container = Object::Create("CombatTextContainer");
  std::erase(_pool, nullptr);
  if (_pool.empty()) return *Object::Create("CombatText", _container);
  Object& anchor = *_pool.back();
  _pool.pop_back();
  return anchor;
}

void CombatTextManager::PutObject(const Ref<Object>& anchor) {
  _pool.push_back(anchor);
}

void CombatTextPlayer::ShowCombatText(CombatTextManager& manager, const CombatText& text,
                                      const std::string& colorConfigName, bool worldSpace) {
  const auto color = App().GetColorManager().GetColorByName(colorConfigName);
  if (!color) return;
  ShowCombatText(manager, text, color->MainColor, color->Gradient ? color->SubColor : color->MainColor,
                 worldSpace);
}

void CombatTextPlayer::ShowCombatText(CombatTextManager& manager, const CombatText& text, Color mainColor,
                                      Color subColor, bool worldSpace) {
  if (Preferences::GetInt(DisableDamageUIKey) != 0) return;
  const Ref<FloatingCombatTextController> floater = manager.CreateFloater();
  if (!floater) return;

  Ref<Object> anchor = Owner().FindChild("CombatTextNode");
  if (!anchor) anchor = &Owner();
  Action<> finished;
  if (worldSpace) {
    floater->tempTrackObject = &manager.GetObject();
    floater->tempTrackObject->SetPosition(anchor->Position());
    anchor = floater->tempTrackObject;
    finished = {&manager, [&manager, anchor] { manager.PutObject(anchor); }};
  }
  std::erase(_showing, nullptr);
  _showing.push_back(floater);
  floater->Follow(*anchor);
  floater->Setup(text, mainColor, subColor, finished);
}

void CombatTextPlayer::Clear() {
  for (const Ref<FloatingCombatTextController>& text : std::exchange(_showing, {})) {
    if (text) Object::Destroy(&text->Owner());
  }
}

void CombatTextPlayer::MakeRoom() {
  for (const Ref<FloatingCombatTextController>& text : _showing) {
    if (text) text->MakeRoom();
  }
}
