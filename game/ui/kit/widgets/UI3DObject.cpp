#include "game/ui/kit/widgets/UI3DObject.h"

#include "engine/objects/Layout.h"
#include "engine/toolkit/TextureWidget.h"
#include "game/assets/AssetManager.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/widgets/MarketCardManager.h"

static const Json::Registered<UI3DObject> registered;

void UI3DObject::Describe(Type<UI3DObject>& type) {
  type.Base<Widget>();
  type.Field("renderTarget", &UI3DObject::renderTarget);
  type.Field("objectPrefab", &UI3DObject::objectPrefab);
  type.Field("objectRotation", &UI3DObject::objectRotation);
  type.Field("onLoaded", &UI3DObject::onLoaded);
  type.Operation("ReloadObject", &UI3DObject::ReloadObject);
}

void UI3DObject::ReloadObject(const std::string& newObjectPrefab) {
  DestroyCard();
  Hide();
  if (!newObjectPrefab.empty()) objectPrefab.assign(newObjectPrefab);
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (objectPrefab.empty() || !app) return;
  _isLoading = true;
  const Action<AssetHandle<Template>> loaded(this, [this, request = _request](AssetHandle<Template> handle) {
    if (request == _request) OnObjectLoaded(std::move(handle));
  });
  app->GetAssetManager().LoadAssetAsync<Template>(objectPrefab, loaded);
}

void UI3DObject::OnObjectLoaded(AssetHandle<Template> handle) {
  _objectHandle = std::move(handle);
  _card = MarketCardManager::Instance()->Aquire(_objectHandle.Asset(), FromEuler(objectRotation),
                                                &renderTarget->Owner());
  if (const Ref<Object> figure = TargetSceneObject())
    figure->SetLocalScale(Vec3(static_cast<float>(renderTarget->Height()) * 0.8f * 0.5f));
  _isLoading = false;
  _isLoaded = true;
  onLoaded.Run();
}

Ref<Object> UI3DObject::TargetSceneObject() const {
  return _card ? _card->TargetObject() : nullptr;
}

void UI3DObject::DestroyCard() {
  const Ref<MarketCardManager> cards = MarketCardManager::DirectInstance();
  if (_card && cards) cards->Release(*_card);
  _card = nullptr;
  _objectHandle = {};
}

void UI3DObject::ClearObject() {
  DestroyCard();
  objectPrefab.clear();
  Hide();
}

void UI3DObject::Hide() {
  ++_request;
  _isLoading = _isLoaded = false;
  if (renderTarget) renderTarget->SetMainTexture(nullptr);
  SetAlpha(0);
}

void UI3DObject::OnDestroyed() {
  ClearObject();
  Widget::OnDestroyed();
}
