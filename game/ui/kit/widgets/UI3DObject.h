#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Widget.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

class MarketCard;
class Template;
class TextureWidget;

// Shows a figure between the widgets. It is invisible until its owner raises its alpha, after onLoaded.
class UI3DObject final : public Widget {
 public:
  static void Describe(Type<UI3DObject>& type);

  Ref<TextureWidget> renderTarget;  // the place of the figure, and its height
  AssetId objectPrefab;
  Vec3 objectRotation = Vec3(0);  // in degrees
  Handlers onLoaded;

  void ReloadObject(const std::string& newObjectPrefab);  // "" loads the same one again
  void ClearObject();
  void DestroyCard();

  bool IsLoading() const { return _isLoading; }
  bool IsLoaded() const { return _isLoaded; }
  Ref<Object> TargetSceneObject() const;

  void OnDestroyed() override;

 private:
  void OnObjectLoaded(AssetHandle<Template> handle);
  void Hide();

  Ref<MarketCard> _card;
  AssetHandle<Template> _objectHandle;
  int32_t _request = 0;  // number of the latest request, the only one that is shown
  bool _isLoading = false, _isLoaded = false;
};
