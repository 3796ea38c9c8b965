#pragma once

#include "game/common/App.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "json/Value.h"

// The text that is shown with a step.
class BasePopupFTUEObject {
 public:
  void OnLoadPopupData(const Json::Value& json) {
    _description = json["Description"].Text();
    if (const std::string anchor = json["AnchorPoint"].Text(); !anchor.empty())
      _anchor = Json::EnumFromName<PivotPoint>(anchor);
    if (const std::string layer = json["Layer"].Text(); !layer.empty())
      _layer = Json::EnumFromName<UILayerEnums>(layer);
  }
  void ShowPopup(const std::optional<std::string>& highlight = {}) const {
    if (_description.empty()) return;
    ImportantFTUEUIController::Show(T(_description), _anchor, _layer, false, highlight);
  }

 private:
  std::string _description;
  PivotPoint _anchor = PivotPoint::TopLeft;
  UILayerEnums _layer = UILayerEnums::ConfirmationLayer;
};
