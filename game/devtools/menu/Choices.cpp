#include "game/devtools/menu/Choices.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<Choices> registered;

void Choices::Describe(Type<Choices>& type) {
  type.Base<Component>();
  JSON_FIELDS(Choices, view, rows, row);
}

std::string Choices::Readable(std::string name) {
  std::ranges::replace(name, '_', ' ');
  return name;
}

std::vector<std::string> Choices::Matching(std::vector<std::string> names, const std::string& typed) {
  const std::string wanted = Readable(Culture::LowerInvariant(typed));
  std::erase_if(names, [&](const std::string& name) { return Readable(name).find(wanted) == name.npos; });
  return names;
}

void Choices::Fill(const std::vector<std::string>& names, const Action<const std::string&>& onChosen) {
  FrameworkHelpers::ClearChildrenUnderRootObject(rows->Owner());
  for (const std::string& name : names) {
    const Ref<Object> made = Object::Copy(*row, &rows->Owner());
    made->SetName(name);
    made->SetActive(true);
    made->GetInTree<Label>()->SetText(Readable(name));
    made->Get<UIButton>()->onClick.Set([onChosen, name] { onChosen(name); });
  }
  _startsOver = true;
}

// Waits until the list is visible and has its size.
void Choices::OnLateFrame() {
  if (!std::exchange(_startsOver, false)) return;
  Area::UpdateAnchorsBelow(Owner());
  rows->Reposition();
  view->ShowStart();
}
