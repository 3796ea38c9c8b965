#include "game/system/rating/RateMeUIHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/system/options/CustomerServiceController.h"
#include "game/system/rating/RateMeUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<RateMeUIHub> registered;
const SkyholmReturnPopup popup(SkyholmReturnPopup::RateMe, &RateMeUIHub::Show);

bool showAtSkyholm = false, isQueued = false;
std::string reasonGeneral, reasonSpecifics;  // the reason for the last good moment

struct RateMeUIParams final : IPopupData {
  RateMeUIManager::ScreenParams screen;
};

RateMeUIController& Rules() {
  return App().GetRateMeController();
}

}  // namespace

void RateMeUIHub::Describe(Type<RateMeUIHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(RateMeUIHub, HeaderText, DescriptionText, FeedbackButtonText, RateButtonText, texts,
              CharacterImage, CloseButton);
  type.Operation("RateButtonPress", &RateMeUIHub::RateButtonPress);
  type.Operation("FeedBackButtonPress", &RateMeUIHub::FeedBackButtonPress);
  type.Operation("CloseButtonPress", &RateMeUIHub::CloseButtonPress);
}

void RateMeUIHub::flagForShow(const std::string& triggerName, const std::string& generalReason,
                              const std::string& specifics) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !app->GetGlobalConfig().showRateMeBools.contains(triggerName))
    return LoggingManager::Log(triggerName + " is missing from showRateMeBools");
  showAtSkyholm = true;
  reasonGeneral = generalReason;
  reasonSpecifics = specifics;
}

// If the pop-up cannot be shown now, it waits for the next return to the hub.
bool RateMeUIHub::Show() {
  if (!showAtSkyholm || isQueued || !Rules().CanShow()) return false;
  OstrelApp& app = App();
  const auto* screen = app.GetRateMeUIManager().GetAssetInfoForCategory(Rules().GetLoadingCategory());
  if (!screen) return false;
  const auto params = std::make_shared<RateMeUIParams>();
  params->screen = *screen;
  isQueued = true;  // the hub asks several times while it opens
  app.GetPopupManager().QueuePopup(
      UIKey, params, UILayerEnums::DefaultPopupLayer, PopupImportance::Normal, [] { isQueued = false; },
      false, SkyholmState::PopupSequence);
  return true;
}

void RateMeUIHub::Setup(const PopupData& data, bool) {
  const auto given = Expect<RateMeUIParams>(data);
  if (!given) return;
  _screen = given->screen;
  SetShown(CharacterImage, !_screen.ImageAssetName.empty());
  CharacterImage->SetTextureName(_screen.ImageAssetName);
  ShowTexts();
}

void RateMeUIHub::Close() {
  showAtSkyholm = false;
  PopupBehaviour::Close();
}

// --- buttons

void RateMeUIHub::RateButtonPress() {
  if (_state == State::Initial) {
    Rules().Seen();
    Track("/goToRateMe");
    return GoOnWith(State::Positive);
  }
  const bool likesIt = _state == State::Positive;
  Track(likesIt ? "/rateMeYes" : "/rateMeNo");
  if (likesIt) {
    Rules().openStore();
    Rules().SetNoMoreRateMe();
  }
  Close();
  if (!likesIt) CustomerServiceController::Show(static_cast<PopupImportance>(10000));
}

void RateMeUIHub::FeedBackButtonPress() {
  if (_state == State::Initial) {
    Rules().Seen();
    Track("/goToFeedback");
    return GoOnWith(State::Negative);
  }
  const bool likesIt = _state == State::Positive;
  Track(likesIt ? "/feedbackYes" : "/feedbackNo");
  if (!likesIt) Rules().SetNoMoreRateMe();
  Close();
}

void RateMeUIHub::CloseButtonPress() {
  Rules().Seen();
  Track("/XButton");
  Close();
}

void RateMeUIHub::Track(const char* button) const {
  TrackingManager::Current().TrackRateMe(_screen.ImageAssetName + button, reasonGeneral, reasonSpecifics,
                                         Rules().GetLoadingCategory());
}

// --- texts

void RateMeUIHub::GoOnWith(State state) {
  _state = state;
  Start(ChangeTexts());
}

// The cross disappears, because either button now ends the question.
Routine RateMeUIHub::ChangeTexts() {
  constexpr float fade = 0.5f;
  const std::vector<Ref<UIButton>> buttons = Owner().GetAllInTree<UIButton>();
  for (const Ref<UIButton>& button : buttons) button->isClickEnabled = false;
  TweenAlpha::Begin(CloseButton->Owner(), fade, 0);
  TweenAlpha::Begin(texts->Owner(), fade, 0);
  co_await Seconds(fade);
  ShowTexts();
  TweenAlpha::Begin(texts->Owner(), fade, 1);
  co_await Seconds(fade);
  for (const Ref<UIButton>& button : buttons) button->isClickEnabled = true;
}

void RateMeUIHub::ShowTexts() {
  const auto set = [this](const Ref<Label>& label, const TextId& initial, const TextId& positive,
                          const TextId& negative) {
    const TextId& id = _state == State::Initial ? initial : _state == State::Positive ? positive : negative;
    SetShown(label, !id.empty());
    label->SetText(id.empty() ? "" : T(id));
  };
  set(HeaderText, _screen.InitialHeaderText, _screen.PositiveHeaderText, _screen.NegativeHeaderText);
  set(DescriptionText, _screen.InitialDescriptionText, _screen.PositiveDescriptionText,
      _screen.NegativeDescriptionText);
  set(FeedbackButtonText, _screen.InitialFeedbackButtonText, _screen.PositiveFeedbackButtonText,
      _screen.NegativeFeedbackButtonText);
  set(RateButtonText, _screen.InitialRateButtonText, _screen.PositiveRateButtonText,
      _screen.NegativeRateButtonText);
}
