#include "game/heroes/profile/StatChangeRows.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"

static const Json::Registered<StatChangeRows> registered;

void StatChangeRows::Describe(Type<StatChangeRows>& type) {
  type.Base<Component>();
  JSON_FIELDS(StatChangeRows, row, grid);
}

void StatChangeRows::Add(const std::string& name, const std::string& before, const std::string& after,
                         const std::string& note) {
  const Ref<Object> line = Object::Copy(*row, &grid->Owner());
  FrameworkUIHelpers::SetText(line, "Name", name);
  FrameworkUIHelpers::SetText(line, "Before", before);
  FrameworkUIHelpers::SetText(line, "After", after);
  FrameworkUIHelpers::SetText(line, "Note", note);
  if (before == after)
    line->FindChild("After")->Get<Label>()->SetTint(line->FindChild("Before")->Get<Label>()->Tint());
  line->Get<Sprite>()->SetEnabled(line->Index() % 2 == 0);
  line->SetActive(true);
  grid->Reposition();
}
