#pragma once

#include "engine/toolkit/Widget.h"
#include "game/cellar/EventManager.h"
#include "game/ui/framework/ScreenOf.h"

class Label;

// A message of the tutorial, with or without the speaker's portrait. An event closes it. If it is about a
// highlighted object, it is shown and hidden with the highlight. Otherwise it closes after a tap or some
// time.
class ImportantFTUEUIController final : public ScreenOf<std::string>, public IEventListener {
 public:
  static constexpr std::string_view UIKey = "importantftuepopup";
  static constexpr EventName<> CloseImportantFTUEPopup{"CloseImportantFTUEPopup"};
  static void Describe(Type<ImportantFTUEUIController>& type);

  // `highlight` names what the message is about. Without it, the message finds this out by itself, but not
  // while a pop-up covers both.
  static Ref<ImportantFTUEUIController> Show(const std::string& message, PivotPoint anchor, LayerIndex layer,
                                             bool showPortrait, std::optional<std::string> highlight = {});
  void Hide();

  using UIElement::OnExit;
  void OnEnter(const std::string& param) override;
  void OnExit(int32_t direction) override;
  bool HandleEvent(const IEvent& event) override;
  void OnFrame() override;

 private:
  Ref<Label> message;
  Ref<Object> TextureTransform;  // the portrait and what belongs to it; at first below the middle anchor
  Ref<Object> TopAnchor, BottomAnchor, CenterAnchor;
  LayerIndex _layer = UILayerEnums::ConfirmationLayer;
  std::optional<std::string> _highlight;  // what the message is about
  float _timeAlone = 0;
};
