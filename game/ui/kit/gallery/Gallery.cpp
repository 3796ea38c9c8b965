#include "game/ui/kit/gallery/Gallery.h"

#include "engine/objects/Layout.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Toggle.h"

static const Json::Registered<Gallery> registered;
static const Json::Registered<GalleryCue> registeredCue;

void Gallery::Describe(Type<Gallery>& type) {
  type.Base<Component>();
  type.Field("pages", &Gallery::pages);
  type.Field("tabs", &Gallery::tabs);
  type.Field("tabTemplate", &Gallery::tabTemplate);
  type.Field("stage", &Gallery::stage);
}

void Gallery::OnCreated() {
  if (pages.empty()) return;
  for (const std::string& page : pages) AddTab(page);
  tabs->Reposition();
  tabs->Owner().GetInParents<ScrollView>()->ShowStart();
  Open(pages.front());
}

void Gallery::AddTab(const std::string& page) {
  const Ref<Object> tab = Object::Copy(*tabTemplate, &tabs->Owner());
  tab->SetName(page);
  tab->GetInTree<Label>()->SetText(page);
  tab->Get<Toggle>()->onChange.Add({this, [this, page] {
                                      if (page != _page) Open(page);
                                    }});
}

Ref<Object> Gallery::Open(const std::string& page) {
  _page = page;
  const Object& tab = *tabs->Owner().FindChild(page);
  tab.Get<Toggle>()->SetValue(true);
  tab.GetInParents<ScrollView>()->Reveal(tab);
  Object::Destroy(_shown);
  _shown = Layout::Show("Prefabs/Gallery/" + page, stage);
  _shown->ResetLocalPlace();
  return _shown;
}

void GalleryCue::Describe(Type<GalleryCue>& type) {
  type.Base<Component>();
  type.Field("onOpen", &GalleryCue::onOpen);
}
