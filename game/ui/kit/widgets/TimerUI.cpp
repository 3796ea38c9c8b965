#include "game/ui/kit/widgets/TimerUI.h"

#include "game/common/HelpersTexts.h"

static const Json::Registered<TimerUI> registered;

void TimerUI::Describe(Type<TimerUI>& type) {
  type.Base<Component>();
  type.Field("Timer", &TimerUI::Timer);
}

void TimerUI::Setup(Query<int64_t()> getValue) {
  _getValue = std::move(getValue);
  Owner().SetActive(true);
}

void TimerUI::OnFrame() {
  if (!_getValue) return Owner().SetActive(false);
  Timer->SetText(Helpers::PrettyPrintTimeString(_getValue(), false, true, true, true));
}
