#include "game/system/options/CreditsUIHub.h"

#include "engine/content/Resources.h"
#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "json/Parser.h"

namespace {

const Json::Registered<CreditsUIHub> registered;

Json::Value ReadCredits() {
  try {
    const Ref<TextAsset> file = Resources::Load<TextAsset>(Files::creditsFile);
    return file ? Json::Parser::Parse(file->Text()) : Json::Value();
  } catch (const std::exception& exception) {
    LoggingManager::LogError(std::string("The credits do not read: ") + exception.what());
    return {};
  }
}

std::string LastWord(const std::string& name) {
  return name.substr(name.rfind(' ') + 1);
}

}  // namespace

void CreditsUIHub::Describe(Type<CreditsUIHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(CreditsUIHub, title, creditsGrid, scrollView, headerTemplate, itemTemplate);
  type.Operation("OnCloseClick", &CreditsUIHub::Close);
}

void CreditsUIHub::Show() {
  const LayerIndex layer = 154;  // above the options
  App().GetPopupManager().QueuePopup(UIKey, {}, layer, PopupImportance::Important);
}

void CreditsUIHub::OnEnter(int32_t direction, const std::any& param) {
  PopupBehaviour::OnEnter(direction, param);
  title->SetText(T("tf_credits"));
  for (const auto& [department, members] : ReadCredits().Members()) {
    AddRow(headerTemplate)->GetInTree<Label>()->SetText(T(std::string(department)));
    std::vector<std::string> names;
    for (const Json::Value& name : members.Elements()) names.push_back(name.Text());
    std::ranges::stable_sort(names, [](const std::string& a, const std::string& b) {
      return Culture::Compare(LastWord(a), LastWord(b)) < 0;
    });
    for (size_t i = 0; i < names.size(); i += 2) {
      const std::vector<Ref<Label>> labels = AddRow(itemTemplate)->GetAllInTree<Label>();
      labels.at(0)->SetText(names[i]);
      labels.at(1)->SetText(i + 1 < names.size() ? names[i + 1] : "");
    }
  }
  creditsGrid->Reposition();
  scrollView->ShowStart();
}

Ref<Object> CreditsUIHub::AddRow(const Ref<Widget>& original) {
  const Ref<Object> row = Object::Copy(original->Owner(), &creditsGrid->Owner());
  row->SetActive(true);
  return row;
}
