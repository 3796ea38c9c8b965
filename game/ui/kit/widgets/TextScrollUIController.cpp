#include "game/ui/kit/widgets/TextScrollUIController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/Statistics.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "json/Converter.h"

static const Json::Registered<TextScrollUIController> registered;

TextScrollBackground TextScrollBackground::FromJson(const Json::Value& json) {
  return {json["BackgroundImage"].Text(), json["DisplayTime"].AsFloat()};
}

void TextScroll::Setup(const Json::Value& json) {
  paragraphs = Json::Converter::AsStringList(json["Paragraphs"]);
  backgrounds.clear();
  for (const Json::Value background : json["Backgrounds"].Elements())
    backgrounds.push_back(TextScrollBackground::FromJson(background));
  textScrollVelocity = json["TextScrollVelocity"].AsFloat();
  lastLineStayDuration = json["LastLineStayDuration"].AsFloat();
}

void TextScrollUIController::Describe(Type<TextScrollUIController>& type) {
  type.Base<UIElement>();
  type.Field("scrollGrid", &TextScrollUIController::scrollGrid);
  type.Field("skipButton", &TextScrollUIController::skipButton);
  type.Field("templateLable", &TextScrollUIController::templateLable);
  type.Operation("OnSkipPressed", &TextScrollUIController::OnSkipPressed);
}

void TextScrollUIController::OnEnter(int32_t, const std::any& param) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  _running = true;
  _textScroll = Parameter::Record<TextScroll>(param);
  SetSkippableState();
  _heard.On(app->GetEventManager(), SetScrollSkippableStateEventName,
            {this, &TextScrollUIController::SetSkippable});
  if (!_textScroll || !scrollGrid || !templateLable) return;

  Statistics::Current().GlobalTrack("textscroll", 1, "start", _textScroll->textScrollName);
  for (size_t i = 0; i < _textScroll->paragraphs.size(); ++i) {
    const std::string& id = _textScroll->paragraphs[i];
    if (!id.empty()) AddParagraph(i, T(id));
  }
  scrollGrid->Reposition();
  scrollGrid->Owner().SetLayerOfTree(scrollGrid->Owner().Layer());
  if (!_paragraphs.empty()) StartTextScroll();
}

void TextScrollUIController::AddParagraph(size_t index, const std::string& text) {
  const Ref<Object> copy = Object::Copy(templateLable->Owner(), &scrollGrid->Owner());
  copy->SetActive(true);
  copy->SetName(std::string(1, static_cast<char>('A' + index)));
  copy->ResetLocalPlace();
  const Ref<Label> label = copy->Get<Label>();
  label->SetText(text);
  label->UpdateAnchors();
  _paragraphs.push_back(label);
}

// --- scrolling

// Scrolls until the last paragraph is in the middle of the screen.
void TextScrollUIController::StartTextScroll() {
  Object& container = scrollGrid->Owner();
  const float height = Widget::BoundsOf(container, container).Size().y;
  const Vec3 middle = container.Up() * (height - 0.5f * static_cast<float>(_paragraphs.back()->Height()));
  _way = middle - container.LocalPosition();
  const float velocity = _textScroll->textScrollVelocity;
  _duration = velocity > 0 ? std::max(middle.y, 1.0f) / velocity : std::numeric_limits<float>::infinity();
  TweenPosition::Begin(container, _duration, middle)
      .onFinished.AddOnce({this, &TextScrollUIController::HoldLastParagraph});
}

// The other paragraphs scroll on until they are off the screen.
void TextScrollUIController::HoldLastParagraph() {
  if (!_textScroll) return;
  Object& last = _paragraphs.back()->Owner();
  last.SetParent(&Owner());
  TweenAlpha& fade = TweenAlpha::Begin(last, 1, 0);
  fade.delay = _textScroll->lastLineStayDuration;
  fade.onFinished.AddOnce({this, &TextScrollUIController::DismissTextScroll});
  TweenPosition::Begin(scrollGrid->Owner(), _duration, scrollGrid->Owner().LocalPosition() + _way);
}

void TextScrollUIController::DismissTextScroll() {
  TweenAlpha::Begin(Owner(), 0.3f, 0).onFinished.AddOnce({this, &TextScrollUIController::OnFadedOut});
}

void TextScrollUIController::OnFadedOut() {
  if (!_running) return;
  Close();
  CleanUpTextScroll();
}

// --- skipping

void TextScrollUIController::SetSkippableState() {
  SetShown(skipButton, _textScroll && _textScroll->skippable);
}

void TextScrollUIController::SetSkippable(bool skippable) {
  if (_textScroll) _textScroll->skippable = skippable;
  SetSkippableState();
}

void TextScrollUIController::OnSkipPressed() {
  if (const Ref<Button> pressed = Button::current) pressed->SetIsEnabled(false);
  Skip();
}

void TextScrollUIController::Skip() {
  Statistics::Current().GlobalTrack("textscroll", 1, "skip");
  DismissTextScroll();
}

void TextScrollUIController::OnBack() {
  const auto skip = [this](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    Skip();
  };
  _question = GenericConfirmController::AskToSkip({this, skip});
}

// --- the end

void TextScrollUIController::OnExit(int32_t) {
  _heard.End();
  if (std::exchange(_running, false) && OstrelApp::Instance()) {
    Statistics::Current().GlobalTrack("textscroll", 1, "end", _textScroll ? _textScroll->textScrollName : "");
    App().GetPopupManager().CancelPopup(_question);  // there is nothing left to skip
  }
  CleanUpTextScroll();
  _paragraphs.clear();
}

void TextScrollUIController::CleanUpTextScroll() {
  const std::shared_ptr<TextScroll> scroll = std::move(_textScroll);
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!scroll || !app || app->IsRestarting()) return;  // there is nothing left to go on with
  std::exchange(scroll->onCompleteCallback, nullptr)();
  *scroll = {.textScrollName = scroll->textScrollName, .skippable = scroll->skippable};
}
