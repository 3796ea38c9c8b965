#pragma once

#include "engine/base/Query.h"
#include "game/cellar/Event.h"
#include "game/ui/framework/UILayer.h"
#include "game/ui/kit/tooltips/TooltipData.h"

class HoldButtonElement;
class TooltipHub;

// Opens a tooltip while its widget is held. It needs a HoldButtonElement on the same object.
class LongTouchTooltipInitiator final : public Component {
 public:
  static constexpr EventName<Ref<TooltipHub>> TooltipOpenedEventName{"TooltipOpened"};
  static constexpr EventName<Ref<TooltipHub>> TooltipClosedEventName{"TooltipClosed"};
  static void Describe(Type<LongTouchTooltipInitiator>& type);

  Query<std::shared_ptr<const TooltipData>()> tooltipDataDelegate;  // if it gives null, nothing opens
  Action<TooltipHub&> tooltipUpdateDelegate;                        // in each frame while it is open

  void InitiateNow();
  void ForceCloseTooltip();
  std::shared_ptr<const TooltipData> GetTooltipData() const;
  Ref<TooltipHub> CurrentTooltip() const { return _currentTooltip; }

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override { ForceCloseTooltip(); }

 private:
  void OnDragOut(Ref<Object> dragged);
  void OnHold();
  void OnRelease();
  void OnCloseTooltip();

  Ref<HoldButtonElement> hold;  // the one beside it, unless the layout names another
  int32_t layer = static_cast<int32_t>(UILayerEnums::TooltipLayer);

  bool _suppressHold = false;  // the finger has left the widget
  Ref<TooltipHub> _currentTooltip;
};
