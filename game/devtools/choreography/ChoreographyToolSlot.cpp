#include "game/devtools/choreography/ChoreographyToolSlot.h"

#include "engine/objects/References.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<ChoreographyToolSlot> registered;

void ChoreographyToolSlot::Describe(Type<ChoreographyToolSlot>& type) {
  type.Base<Component>();
  JSON_FIELDS(ChoreographyToolSlot, card, plus, mark, target);
  type.Operation("OnClicked", &ChoreographyToolSlot::OnClicked);
  type.Operation("OnTargetClicked", &ChoreographyToolSlot::OnTargetClicked);
}

void ChoreographyToolSlot::ShowFigure(const CharacterInstance* figure) {
  plus->SetActive(!figure);
  target->SetIsEnabled(figure != nullptr);
  if (figure) {
    HeroPickerItemController::Place(Files::heroPrefab_70, *card, *figure);
  } else {
    FrameworkHelpers::ClearChildrenUnderRootObject(card->Owner());
  }
}

void ChoreographyToolSlot::ShowPart(bool acts, bool isTarget) {
  mark->SetActive(acts);
  target->SetSpriteName(isTarget ? "button_danger" : "button_quiet");
}
