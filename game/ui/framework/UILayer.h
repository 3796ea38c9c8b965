#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

// The layers that have a name. A higher layer always draws above a lower one.
JSON_ENUM(UILayerEnums, FadeToColor = 0, FIRST_GAME_UI = 5, SubConfirmationLayer = 9, FloatersLayer = 10,
          DefaultHUDLayer = 30, DefaultScreenLayer = 60, BattleRewardsLayer = 61, FTUEPopupLayer = 65,
          FindFrameLayer = 66, PrestigeLayer = 67, LeaderBoard = 68, StorePopupLayer = 70,
          ZozErevTopBarLayer = 80, ZozErevBottomBarLayer = 90, BattleResultsPersistent = 130,
          TopBarLayer = 140, DefaultPopupLayer = 143, DefaultPopoverLayer = 145, MetagameRewardsLayer = 146,
          DefaultSubPageHUDLayer = 148, DefaultScreenOverlayLayer = 150, ConfirmationLayer = 151,
          TooltipLayer = 153, CutsceneLayer = 154, FTUEHighlightLayer = 155, LoadingPopupLayer = 160,
          BloopLayer = 180, AndroidDialogLayer = 185, DebugLayer = 200, BusyConnectionLayer = 204,
          BlockInputLayer = 205, ErrorLayer = 206, LAST_GAME_UI = 210, PendingPurchasesLayer = 211,
          FullScreenFadeToColor = 215, BuildNumberLayer = 220, FPSCounterLayer = 250);

// A layer's number: one of the above, or any other.
struct LayerIndex {
  LayerIndex(int32_t number) : number(number) {}
  LayerIndex(UILayerEnums layer) : number(static_cast<int32_t>(layer)) {}
  operator int32_t() const { return number; }
  int32_t number;
};

// A range of depths, and the screens in it, the topmost last. Their panels are moved into that range.
class UILayer {
 public:
  UILayer(int32_t id, int32_t minDepth, int32_t maxDepth)
      : _id(id), _minDepth(minDepth), _maxDepth(maxDepth) {}

  int32_t ID() const { return _id; }
  int32_t MinDepth() const { return _minDepth; }
  int32_t MaxDepth() const { return _maxDepth; }
  int32_t Count() const { return static_cast<int32_t>(_objects.size()); }
  Ref<Object> GetTopElement() const { return _objects.back(); }

  void AddElement(const Ref<Object>& object, int32_t direction, int32_t layerIndex, const std::any& param);
  // False for an object that is gone or not in this layer. In that case, only the list may have changed.
  bool DismissElement(const Ref<Object>& object, int32_t direction, bool terminating);
  void DismissAll(int32_t direction);

  template <class T>
  std::vector<Ref<T>> GetElementsByType() const {
    std::vector<Ref<T>> found;
    for (auto object = _objects.rbegin(); object != _objects.rend(); ++object) {
      if (Ref<T> element = *object ? (*object)->template Get<T>() : nullptr) found.push_back(element);
    }
    return found;
  }
  template <class T>
  int32_t DismissElementsByType(int32_t direction) {
    int32_t dismissed = 0;
    for (const Ref<T>& element : GetElementsByType<T>()) {
      if (element) dismissed += DismissElement(&element->Owner(), direction, false);
    }
    return dismissed;
  }

  // Adds minDepth to the depth of every panel of the tree, and keeps it below maxDepth.
  static void OffsetDepth(Object& object, int32_t minDepth, int32_t maxDepth);

 private:
  int32_t DepthAboveOthers(const Object& added) const;

  int32_t _id, _minDepth, _maxDepth;
  std::vector<Ref<Object>> _objects;
};
