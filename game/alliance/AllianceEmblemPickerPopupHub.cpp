#include "game/alliance/AllianceEmblemPickerPopupHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/Files.h"
#include "game/common/App.h"
#include "game/common/Managers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ConfigFile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/icons/AllianceEmblemData.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<AllianceEmblemPickerPopupHub> registered;

void AllianceEmblemPickerPopupHub::Describe(Type<AllianceEmblemPickerPopupHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(AllianceEmblemPickerPopupHub, EmblemTemplate, Grid, ScrollView);
  type.Operation("Close", &AllianceEmblemPickerPopupHub::Close);
  type.Operation("OnBack", &AllianceEmblemPickerPopupHub::OnBack);
}

void AllianceEmblemPickerPopupHub::Show(const std::string& emblemName, OnChosen onClose) {
  constexpr auto importance = static_cast<PopupImportance>(1000);
  const auto data = std::make_shared<AllianceEmblemPickerPopupData>();
  data->EmblemName = emblemName;
  data->OnClose = std::move(onClose);
  App().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultScreenOverlayLayer, importance);
}

void AllianceEmblemPickerPopupHub::Setup(const PopupData& data, bool) {
  _data = Expect<AllianceEmblemPickerPopupData>(data);
  if (!_data) return;
  _currentEmblem = _data->EmblemName;
  LoadConfigFile(Managers::DataOf(App()), Files::AllianceEmblemNames,
                 {this, &AllianceEmblemPickerPopupHub::ShowChoices});
}

void AllianceEmblemPickerPopupHub::ShowChoices(const Json::Value& names) {
  for (const Json::Value name : names.Elements()) {
    const Ref<Object> choice = Object::Copy(*EmblemTemplate, &Grid->Owner());
    choice->SetActive(true);
    choice->ResetLocalPlace();
    AllianceEmblemData emblem;
    emblem.SetEmblemImage(AllianceEmblemIconType::Symbol, name.Text());
    Helpers::CreateEmblemUIElement(*choice->FindChild("Texture")->Get<Widget>(), emblem);
    const Ref<UIButton> button = choice->Get<UIButton>();
    button->onClick.Set({this, [this, button, name] { OnEmblemClick(button, name.Text()); }});
    if (_currentEmblem.empty() || name.View() == _currentEmblem) OnEmblemClick(button, name.Text());
  }
  Grid->Reposition();
  ScrollView->ShowStart();
}

void AllianceEmblemPickerPopupHub::OnEmblemClick(const Ref<UIButton>& button, const std::string& name) {
  if (_currentEmblemButton) _currentEmblemButton->SetSpriteName("container_settings_box");
  _currentEmblem = name;
  _currentEmblemButton = button;
  button->SetSpriteName("container_settings_box_highlight");
}

void AllianceEmblemPickerPopupHub::Close() {
  if (const auto data = std::exchange(_data, nullptr)) data->OnClose(_currentEmblem);
  PopupBehaviour::Close();
}

void AllianceEmblemPickerPopupHub::OnBack() {
  if (_data) _currentEmblem = _data->EmblemName;
  PopupBehaviour::OnBack();
}
