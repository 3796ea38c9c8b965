#include "game/ui/framework/flow/UILabelURLHandler.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Touch.h"
#include "game/ui/framework/flow/OutsideLink.h"

static const Json::Registered<UILabelURLHandler> registered;

void UILabelURLHandler::Describe(Type<UILabelURLHandler>& type) {
  type.Base<Component>();
  type.Operation("OnClick", &UILabelURLHandler::OnClick);
}

void UILabelURLHandler::OnClick() {
  const Ref<Label> label = Owner().Get<Label>();
  if (!label) return;
  const std::string url = label->LinkAt(Touch::LastWorldPosition());
  if (!url.empty()) OutsideLink::Open(url);
}
