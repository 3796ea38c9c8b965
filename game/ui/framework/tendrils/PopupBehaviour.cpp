#include "game/ui/framework/tendrils/PopupBehaviour.h"

#include "game/cellar/LoggingManager.h"

static const Json::Registered<PopupBehaviour> registered;

void PopupBehaviour::Describe(Type<PopupBehaviour>& type) {
  type.Base<UIElement>();
}

void PopupBehaviour::OnEnter(int32_t, const std::any& param) {
  const Param* entered = Parameter::Read<Param>(param);
  // A link can name any layout. If a pop-up opened as a screen, nothing would be left when it closes.
  if (!entered && HostTendril()) throw std::invalid_argument("The pop-up '" + PanelId + "' is no screen");
  if (!entered) return Setup(nullptr, false);  // the caller has put it on a layer directly
  Guid = entered->guid;
  Setup(entered->popupData, entered->permanent);
}

void PopupBehaviour::OnExit(int32_t) {
  Teardown();
}

void PopupBehaviour::SetNiceNameForSceneObject(const std::string& label) {
  std::string name = Owner().Name();
  if (const size_t clone = name.find("(Clone)"); clone != name.npos) name.erase(clone, 7);
  Owner().SetName(label + " [" + name + ":" + Guid + "]");
}

void PopupBehaviour::ReportInvalidData(const PopupData& data) const {
  const std::string type = data ? Json::ClassName(typeid(*data)) : "<null>";
  LoggingManager::LogError("Invalid data type " + type + " passed to " + Json::ClassName(typeid(*this)));
}
