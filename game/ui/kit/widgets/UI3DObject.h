#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Widget.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

class MarketCard;
class Template;
class TextureWidget;

// Shows a figure among the widgets. It is invisible until its owner, told of the load, raises its alpha.
class UI3DObject final : public Widget {
 public:
  static void Describe(Type<UI3DObject>& type);

  Ref<TextureWidget> renderTarget;  // where the figure stands, and how tall
  AssetId objectPrefab;
  Vec3 objectRotation = Vec3(0);  // in degrees
  Handlers onLoaded;

  void ReloadObject(const std::string& newObjectPrefab);  // "" for the same again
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
  int32_t _request = 0;  // what was asked for before the last one is not shown
  bool _isLoading = false, _isLoaded = false;
};
