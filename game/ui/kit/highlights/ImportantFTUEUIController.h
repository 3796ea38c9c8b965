#pragma once

#include "engine/toolkit/Widget.h"
#include "game/cellar/EventManager.h"
#include "game/ui/framework/ScreenOf.h"

class Label;

// What the tutorial has to say, with or without the face of who says it. An event closes it. What is said
// about something that is pointed at comes and goes with it; all else is closed by a tap, or after some time.
class ImportantFTUEUIController final : public ScreenOf<std::string>, public IEventListener {
 public:
  static constexpr std::string_view UIKey = "importantftuepopup";
  static constexpr EventName<> CloseImportantFTUEPopup{"CloseImportantFTUEPopup"};
  static void Describe(Type<ImportantFTUEUIController>& type);

  // `highlight` is what it is about. It finds that out by itself, too, but not while a pop-up covers both.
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
  Ref<Object> TextureTransform;  // the portrait, and what goes with it; below the middle anchor at first
  Ref<Object> TopAnchor, BottomAnchor, CenterAnchor;
  LayerIndex _layer = UILayerEnums::ConfirmationLayer;
  std::optional<std::string> _highlight;  // what it is about
  float _timeAlone = 0;
};
