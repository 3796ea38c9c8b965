#include "game/ui/kit/widgets/UIProgressBarAppend.h"

static const Json::Registered<UIProgressBarAppend> registered;

void UIProgressBarAppend::Describe(Type<UIProgressBarAppend>& type) {
  type.Base<ProgressBar>();
  type.Field("preValue", &UIProgressBarAppend::_preValue);
}
