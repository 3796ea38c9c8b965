#include "game/ui/framework/popups/BasicPopupHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "json/Text.h"

static const Json::Registered<BasicPopupHub> registered;

std::string BasicPopupData::ToString() const {
  const auto word = [](bool flag) { return std::string(flag ? "True" : "False"); };
  return "[BasicPopupData title=" + title + ", content=" + content + ", buttonLabel=" + buttonLabel +
         ", hideCloseButton=" + word(hideCloseButton) + ", showXButton=" + word(showXButton) +
         ", z=" + Json::FormatFloat(displaceZ) + "]";
}

void BasicPopupHub::Describe(Type<BasicPopupHub>& type) {
  type.Base<PopupBehaviour>();
  type.Field("title", &BasicPopupHub::title);
  type.Field("content", &BasicPopupHub::content);
  type.Field("buttonLabel", &BasicPopupHub::buttonLabel);
  type.Field("userId", &BasicPopupHub::userId);
  type.Field("buttonRoot", &BasicPopupHub::buttonRoot);
  type.Field("closeButton", &BasicPopupHub::closeButton);
  type.Field("xButton", &BasicPopupHub::xButton);
  type.Field("scrollview", &BasicPopupHub::scrollview);
  type.Field("grid", &BasicPopupHub::grid);
  type.Operation("OnClickButton", &BasicPopupHub::OnClickButton);
}

void BasicPopupHub::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = std::dynamic_pointer_cast<BasicPopupData>(shown);
  if (!data) Expect<BasicPopupData>(shown);  // logs what is wrong
  buttonRoot->SetActive(data && (data->onClickButton || data->onClickButton.FellSilent()));
  closeButton->SetActive(!data || !data->hideCloseButton);
  if (!data) return;

  title->SetText(data->title);
  buttonLabel->SetText(data->buttonLabel);
  if (xButton) xButton->SetActive(data->showXButton);
  if (grid) grid->Reposition();
  Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(0, 0, data->displaceZ));
  ShowContent(data->content);
  if (!userId) return;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  userId->SetText("User ID: " + (app ? app->GetProfile().GetID() : "ID UNAVAILABLE"));
  userId->Owner().SetActive(data->showUserId);
}

// A short text is centered, a long one begins at the top.
void BasicPopupHub::ShowContent(const std::string& text) {
  content->SetText(text);
  if (!scrollview) return;
  Area::UpdateAnchorsBelow(Owner());  // before this, the view has no size
  scrollview->ShowStart();
  scrollview->contentPivot = scrollview->ShouldMoveVertically() ? PivotPoint::Top : PivotPoint::Center;
  scrollview->ShowStart();
}

void BasicPopupHub::OnClickButton() {
  if (data) Run(data->onClickButton);
}

void BasicPopupHub::OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  UISoundManager::Play("PopUp");
}
