#include "game/teams/panels/VersusRows.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/Files.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersScreen.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/MoveIcon.h"

static const Json::Registered<VersusRow> registeredHeroRow;
static const Json::Registered<VersusRows> registered;

void VersusRow::Describe(Type<VersusRow>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusRow, icon1, icon2, label);
}

void VersusRow::Show(const std::string& icon, const std::string& text, const CharacterInstance* hero) {
  icon1->Show(icon, true);
  label->SetText(text);
  if (hero) HeroPickerItemController::Place(Files::heroPrefab_70, *icon2, *hero);
}

void VersusRows::Describe(Type<VersusRows>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusRows, rowTemplate, rowGrid, scrollView, emptyLabel);
}

// Existing rows are used again, so that their icons need not be loaded again.
void VersusRows::Show(const std::vector<Entry>& entries) {
  Object& list = rowGrid->Owner();
  std::vector<Ref<VersusRow>> rows = list.GetAllInTree<VersusRow>(true);
  Helpers::CreateReusableItemsWithPool<VersusRow>(
      static_cast<int32_t>(entries.size()), rows, list,
      [&] { return Object::Copy(rowTemplate->Owner(), &list)->Get<VersusRow>(); },
      [&](int32_t i, const Ref<VersusRow>& row) {
        row->Show(entries[i].icon, entries[i].text, entries[i].hero);
      });
  SetShown(emptyLabel, entries.empty());
  rowGrid->Reposition();
  scrollView->ShowStart();
}
