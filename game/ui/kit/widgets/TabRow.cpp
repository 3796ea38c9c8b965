#include "game/ui/kit/widgets/TabRow.h"

#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<TabRow> registered;

void TabRow::Describe(Type<TabRow>& type) {
  type.Base<Component>();
  JSON_FIELDS(TabRow, buttons, selectedSprite, defaultSprite);
}

void TabRow::Setup(int32_t count, const Action<int32_t>& onClicked) {
  for (int32_t i = 0; i < std::ssize(buttons); ++i) {
    buttons[i]->Owner().SetActive(i < count);
    buttons[i]->onClick.Set([onClicked, i] { onClicked(i); });
  }
}

void TabRow::Select(int32_t index) {
  for (int32_t i = 0; i < std::ssize(buttons); ++i)
    buttons[i]->SetSpriteName(i == index ? selectedSprite : defaultSprite);
}
