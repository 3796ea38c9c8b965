#include "game/ui/kit/highlights/ImportantFTUEUIController.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/TextureWidget.h"
#include "engine/toolkit/UIRoot.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/highlights/UIHighlightController.h"

static const Json::Registered<ImportantFTUEUIController> registered;

void ImportantFTUEUIController::Describe(Type<ImportantFTUEUIController>& type) {
  type.Base<UIElement>();
  type.Field("message", &ImportantFTUEUIController::message);
  type.Field("TextureTransform", &ImportantFTUEUIController::TextureTransform);
  type.Field("TopAnchor", &ImportantFTUEUIController::TopAnchor);
  type.Field("BottomAnchor", &ImportantFTUEUIController::BottomAnchor);
  type.Field("CenterAnchor", &ImportantFTUEUIController::CenterAnchor);
}

Ref<ImportantFTUEUIController> ImportantFTUEUIController::Show(const std::string& message, PivotPoint anchor,
                                                               LayerIndex layer, bool showPortrait,
                                                               std::optional<std::string> highlight) {
  const Ref<Object> object = App().GetUIManager().ReplaceLayer(layer, std::string(UIKey), message);
  const Ref<ImportantFTUEUIController> shown = object ? object->Get<ImportantFTUEUIController>() : nullptr;
  if (!shown) return nullptr;
  shown->_layer = layer;
  shown->_highlight = std::move(highlight);
  const Ref<Object> place = anchor <= PivotPoint::TopRight     ? shown->TopAnchor
                            : anchor >= PivotPoint::BottomLeft ? shown->BottomAnchor
                                                               : shown->CenterAnchor;
  const Ref<TextureWidget> portrait = shown->CenterAnchor->GetInTree<TextureWidget>(true);
  SetShown(portrait, showPortrait);
  shown->TextureTransform->SetParent(place, false);
  // With "Left" and "Right", the highlighted object on the other side stays free.
  const float room = UIRoot::VisiblePart().w - shown->TextureTransform->Get<Area>()->LocalRect().w;
  const float side = anchor == PivotPoint::Left ? -1 : anchor == PivotPoint::Right ? 1 : 0;
  shown->TextureTransform->SetLocalPosition(Vec3(side * (room / 2 - 24), 0, 0));
  return shown;
}

void ImportantFTUEUIController::OnEnter(const std::string& param) {
  _timeAlone = 0;
  _highlight = std::nullopt;
  message->SetText(param);
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().AddListener(this, CloseImportantFTUEPopup);
}

void ImportantFTUEUIController::OnExit(int32_t) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().DetachListener(this, CloseImportantFTUEPopup);
}

bool ImportantFTUEUIController::HandleEvent(const IEvent& event) {
  if (!event.Is(CloseImportantFTUEPopup)) return false;
  Hide();
  return true;
}

void ImportantFTUEUIController::OnFrame() {
  constexpr float timeToRead = 8, timeToSee = 1;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const Ref<UIHighlight> highlighted = app->GetUIManager().GetHighlighted();
  if (highlighted && !_highlight) _highlight = highlighted->highlightName;
  TextureTransform->SetActive(!_highlight || (highlighted && highlighted->highlightName == *_highlight));
  if (_highlight) return;
  _timeAlone += Clock::FrameTime();
  const auto ended = [](const std::vector<Finger>& fingers) {
    return std::ranges::any_of(fingers, &Finger::ended);
  };
  const bool isTapped = ended(Input::Fingers()) || ended(Input::MouseButtons());
  if (_timeAlone > timeToRead || (isTapped && _timeAlone > timeToSee)) Hide();
}

void ImportantFTUEUIController::Hide() {
  const LayerIndex layer = std::exchange(_layer, UILayerEnums::ConfirmationLayer);
  App().GetUIManager().RemoveFromLayer(layer, &Owner());
}
