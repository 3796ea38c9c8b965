#include "game/tutorial/cutscenes/CutsceneUIController.h"

#include "engine/base/Clock.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "engine/toolkit/UIRoot.h"
#include "game/analytics/TrackingManager.h"
#include "game/combat/view/CharacterRank.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/animation/DynamicAnimationLoader.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AnimationStatesByContextManager.h"
#include "game/render/MaterialOverrideLink.h"
#include "game/render/SeenOnce.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/styles/UIStyleguide.h"
#include "game/ui/kit/widgets/UI3DObject.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<CutsceneUIController> registered;

static constexpr float letterboxDuration = 0.75f;
// In the units of the labels.
static constexpr int32_t shortestLine = 200;  // leaves room for the speaker's name above it
static constexpr float longestAlone = 320;    // longer texts get two lines
static constexpr float widerForASentence = 1.35f;
static constexpr int32_t betweenTexts = 64;  // includes the edges of the bubbles
static constexpr float besideButton = 248;   // from the window's right edge

// Whether the window is high enough for two bubbles, one below the other.
static bool IsUpright() {
  return UIRoot::VisiblePart().h > UIRoot::VisiblePart().w * 1.25f;
}

// In higher windows, there is more room for text below the picture.
static float ScaleOfLetters() {
  const Rect window = UIRoot::VisiblePart();
  return IsUpright() ? std::min(window.h / window.w * 0.8f, 1.45f) : 1;
}

void CutsceneUIController::HeroScaleByRatio::Describe(Type<HeroScaleByRatio>& type) {
  JSON_FIELDS(HeroScaleByRatio, ratio, scale);
}

void CutsceneUIController::Describe(Type<CutsceneUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(CutsceneUIController, scaleRatios, letterboxParts, NextButton, DoneButton, SkipButton, Labels,
              Names, Bubbles, SarvulethBubbles, Tails, MarketCards, scrim, place, sky, OnScreen, OffScreen,
              OffsetLeft, OffsetRight, OffsetCenter);
  type.Operation("OnTapContinue", &CutsceneUIController::OnTapContinue);
  type.Operation("OnNextClicked", &CutsceneUIController::OnNextClicked);
  type.Operation("OnSkipContinue", &CutsceneUIController::OnSkipContinue);
}

// --- opening and closing

void CutsceneUIController::OnEnter(int32_t, const std::any& param) {
  const auto params = Parameter::Record<CutsceneScreenParams>(param);
  const auto ratio = std::ranges::find(scaleRatios, AspectRatio::GetAspectRatio(), &HeroScaleByRatio::ratio);
  _scaleForRatio = ratio == scaleRatios.end() ? 1 : ratio->scale;
  _floaters = World::FindFirst<FloatersUIController>();
  if (_floaters) _floaters->HideAll();
  CurrentBubbles.assign(Bubbles.size(), nullptr);
  _said.assign(Labels.size(), {});
  _roomForText = {Labels.front()->Width(), Labels.front()->Height()};
  _isDismissed = _isWaiting = false;
  Track("start");

  _eventManager = &App().GetEventManager();
  HideEverything();
  Listen();
  _eventManager->TriggerEvent(EVENT_CUTSCENE_STARTED);

  const float shade = scrim->Alpha();
  const bool isTransparent = !params || params->allowTransparency;
  place->SetActive(isTransparent);
  sky->SetActive(!isTransparent);
  scrim->SetAlpha(isTransparent ? 0 : 1);
  if (isTransparent) TweenAlpha::Begin(scrim->Owner(), CharacterAnimationDuration, shade);
  for (const Ref<Sprite>& part : letterboxParts) {
    part->SetAlpha(0);
    TweenAlpha::Begin(part->Owner(), letterboxDuration, 1);
  }
  _eventManager->QueueEvent(CutsceneManager::StartCutsceneEventName, true);
  RegisterAsInputReceiver();
  if (!App().GetCutsceneManager().CurrentCutscene()) DismissCutscene();  // it ended before this screen opened
}

void CutsceneUIController::Listen() {
  using Scenes = CutsceneManager;
  EventManager& events = *_eventManager;
  _heard.On(events, Scenes::ShowNextButtonEventName, {this, [this] { ShowButtons(true, false, true); }});
  _heard.On(events, Scenes::ShowFinishButtonEventName, {this, [this] { ShowButtons(false, true, false); }});
  _heard.On(events, Scenes::HideCutsceneUIEventName, {this, &CutsceneUIController::HideEverything});
  _heard.On(events, Scenes::DismissCutsceneEventName, {this, &CutsceneUIController::DismissCutscene});
  _heard.On(events, Scenes::ShowNextLineEventName, {this, &CutsceneUIController::ShowLine});
  _heard.On(events, Scenes::ChangeCutsceneAnimationEventName,
            {this, [this](const AnimationEventData& change) {
               SetAnimation(MarketCards.at(change.position)->TargetSceneObject(), change.animation,
                            change.idleFallback, change.duration);
             }});
  for (int32_t place = LOCATION_LEFT; place <= LOCATION_RIGHT; ++place) {
    const auto set = [this, place](const SetCharacterEventData& data) {
      data.prefab.empty() ? AnimateOut(place) : SetCharacter(place, data);
    };
    _heard.On(events, Scenes::SetCharacterUIEventName[place], {this, set});
  }
}

void CutsceneUIController::OnExit(int32_t) {
  _heard.End();
  UnregisterAsInputReceiver();
  if (const Ref<EventManager> events = std::exchange(_eventManager, nullptr)) {
    // If something else has closed this screen, other code must still learn that the cutscene is over.
    if (!std::exchange(_isDismissed, true)) {
      events->QueueEvent(CutsceneManager::DismissCutsceneEventName);
      events->QueueEvent(CutsceneManager::ClosedCutsceneEventName);
    }
    events->QueueEvent(EVENT_CUTSCENE_ENDED, true);
  }
  if (_floaters) _floaters->ShowAll();
}

void CutsceneUIController::DismissCutscene() {
  if (std::exchange(_isDismissed, true)) return;
  _heard.End();
  for (int32_t place = LOCATION_LEFT; place <= LOCATION_RIGHT; ++place) AnimateOut(place);
  UnregisterAsInputReceiver();
  CloseSkipConfirmation();
  const auto close = [this] {
    if (_eventManager) _eventManager->QueueEvent(CutsceneManager::ClosedCutsceneEventName);
    Close();
  };
  TweenAlpha::Begin(scrim->Owner(), CharacterAnimationDuration, 0).onFinished.AddOnce({this, close});
  for (const Ref<Sprite>& part : letterboxParts)
    TweenAlpha::Begin(part->Owner(), CharacterAnimationDuration, 0);
  for (size_t i = 0; i < Labels.size(); ++i) {
    for (const Ref<Widget>& part :
         std::initializer_list<Ref<Widget>>{Labels[i], Names[i], Bubbles[i], Tails[i]})
      TweenAlpha::Begin(part->Owner(), CharacterAnimationDuration, 0);
  }
  ShowButtons(false, false, false);
  _activeLabel = -1;
}

void CutsceneUIController::Track(const char* what) const {
  const CutsceneManager::CutsceneProgress* scene = App().GetCutsceneManager().CurrentCutscene();
  TrackingManager::Current().GlobalTrack("custcene", 1, what, scene ? scene->name : "noName");
}

// --- buttons and the back key

void CutsceneUIController::ShowButtons(bool next, bool done, bool skip) {
  if (next || done) _isWaiting = false;
  SetShown(NextButton, next);
  SetShown(DoneButton, done);
  SetShown(SkipButton, skip);
}

void CutsceneUIController::OnTapContinue() {
  if (_isAnimating) return;
  Track("continue");
  if (_activeLabel < 0) return TurnPage();
  RevealBubble(_activeLabel);
  Labels[_activeLabel]->SetText(_typeBuffer);
  EndLine();
}

void CutsceneUIController::OnNextClicked() {
  TurnPage();
  Track("next");
}

// Ignores taps before the next line has appeared.
void CutsceneUIController::TurnPage() {
  if (!std::exchange(_isWaiting, true)) _eventManager->QueueEvent(CutsceneManager::NextButtonEventName);
}

void CutsceneUIController::OnSkipContinue() {
  if (const Ref<Button> pressed = Button::current) pressed->SetIsEnabled(false);
  _eventManager->QueueEvent(CutsceneManager::DismissCutsceneEventName);
  Track("skipcontinue");
}

void CutsceneUIController::RegisterAsInputReceiver() {
  App().GetUIManager().GetInputDispatcher().RegisterReceiver(this);
}

void CutsceneUIController::UnregisterAsInputReceiver() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

void CutsceneUIController::OnProcessInput(InputType input) {
  if (input == InputType::BackKey) OnBack();
}

void CutsceneUIController::OnBack() {
  if (!_confirmSkipPopupGuid.empty()) return CloseSkipConfirmation();
  if (IsArrival()) return OnSkipContinue();  // a single line needs no confirmation
  const auto skip = [this](PopupBehaviour& popup) {
    OnSkipContinue();
    PopupManager::ClosePopup(popup);
  };
  const Action<> closed(this, [this] { _confirmSkipPopupGuid.clear(); });
  _confirmSkipPopupGuid = GenericConfirmController::AskToSkip({this, skip}, closed);
}

void CutsceneUIController::CloseSkipConfirmation() {
  const std::string popup = std::exchange(_confirmSkipPopupGuid, "");
  if (!popup.empty() && _eventManager)
    _eventManager->TriggerEvent(PopupsTendril::DISMISS_POPUP_WITH_ID_EVENT, popup);
}

// --- texts

void CutsceneUIController::HideEverything() {
  for (size_t i = 0; i < Labels.size(); ++i) {
    Labels[i]->SetText("");
    for (const Ref<Widget>& part :
         std::initializer_list<Ref<Widget>>{Labels[i], Names[i], Bubbles[i], SarvulethBubbles[i], Tails[i]})
      part->SetEnabled(false);
  }
  ShowButtons(false, false, false);
}

void CutsceneUIController::ShowLine(const ShowNextLineEventData& line) {
  _isWaiting = false;
  const auto free = std::ranges::find_if(Labels, [](const Ref<Label>& label) { return !label->Enabled(); });
  if (free == Labels.end()) return;
  const auto slot = static_cast<int32_t>(free - Labels.begin());
  const bool isNormal = line.talkBubbleSprite.empty() || line.talkBubbleSprite == NormalTalkBubble;
  Labels[slot]->SetTint(isNormal ? UIStyleguide::GoldButtonInvalidFontColor : UIStyleguide::TitleColor);
  Names[slot]->SetText(line.localizedName);
  Names[slot]->SetTint(UIStyleguide::SubDescriptionColor);
  CurrentBubbles[slot] = (isNormal ? Bubbles : SarvulethBubbles)[slot];
  Tails[slot]->SetSpriteName(isNormal ? "bubble_tail" : "");
  _said[slot] = line;
  _activeLabel = slot;
  _timer = LettersPerSecondSpeed;
  _letterCaret = 0;
  PlaceLine(slot);
  if (!_isAnimating) RevealBubble(slot);
}

// Makes the text as narrow as its number of lines allows, to avoid single words and keep the picture visible.
static void EvenOutLines(Label& label) {
  const auto count = [&label] { return std::ranges::count(label.WrappedText(), '\n') + 1; };
  const auto most = std::max<int64_t>(count(), label.TextSize().x > longestAlone ? 2 : 1);
  int32_t enough = std::max(static_cast<int32_t>(std::ceil(label.TextSize().x)) + 1, shortestLine);
  for (int32_t little = shortestLine; little < enough;) {
    const int32_t width = (little + enough) / 2;
    label.SetWidth(width);
    count() <= most ? enough = width : little = width + 1;
  }
  label.SetWidth(enough);
}

// Starts the second line with a new sentence, if that does not make the text much wider.
static void BreakBetweenSentences(Label& label, int32_t room) {
  const std::string text = label.Text();
  const int32_t even = label.Width();
  if (label.WrappedText().find('\n') == text.npos) return;
  float narrowest = std::min(static_cast<float>(even) * widerForASentence, static_cast<float>(room));
  std::string best;
  label.SetWidth(room);
  for (size_t end = text.find_first_of(".?!"); end != text.npos; end = text.find_first_of(".?!", end + 1)) {
    if (end + 1 >= text.size() || text[end + 1] != ' ') continue;
    std::string parted = text;
    parted[end + 1] = '\n';
    label.SetText(parted);
    if (label.WrappedText() != parted || label.TextSize().x >= narrowest) continue;
    narrowest = label.TextSize().x;
    best = parted;
  }
  label.SetText(best.empty() ? text : best);
  label.SetWidth(best.empty() ? even : std::max(static_cast<int32_t>(narrowest) + 2, shortestLine));
}

// Wraps the whole text before it is typed, so that no word jumps to the next line halfway.
void CutsceneUIController::PlaceLine(int32_t slot) {
  Label& label = *Labels[slot];
  const auto [from, to] = RoomFor(slot);
  const int32_t room = std::min(_roomForText.width, static_cast<int32_t>(to - from));
  label.SetSize(room, _roomForText.height);
  label.SetText(_said[slot].localizedText);
  EvenOutLines(label);
  BreakBetweenSentences(label, room);
  label.SetHeight(static_cast<int32_t>(label.TextSize().y) + 1);
  SetBubbleDirection(slot, _said[slot].sideOfScreen);

  const std::string wrapped = label.WrappedText();
  if (slot != _activeLabel) return label.SetText(wrapped);
  _typeBuffer = wrapped;
  while (IsInsideLetter(_letterCaret)) ++_letterCaret;
  label.SetText(_typeBuffer.substr(0, _letterCaret));
}

// The left and right limits for a text, in its own units. It has to fit between the text before it and the
// button. In upright windows, the bubbles are below each other.
std::pair<float, float> CutsceneUIController::RoomFor(int32_t slot) const {
  const float button = UIRoot::VisiblePart().w / 2 - besideButton;
  const float from = OffsetRight.front()->LocalPosition().x / ScaleOfLetters(),
              to = std::min(OffsetLeft.front()->LocalPosition().x, button) / ScaleOfLetters();
  if (slot == 0 || IsUpright()) return {from, to};
  const Label& before = *Labels[slot - 1];
  return {before.Owner().Parent()->LocalPosition().x + static_cast<float>(before.Width() + betweenTexts), to};
}

// Puts the bubble below the picture, as close to the speaker as possible, with its tail towards the speaker.
void CutsceneUIController::SetBubbleDirection(int32_t bubbleId, int32_t location) {
  if (location < 0) location = LOCATION_CENTER;  // the line moves nobody
  const std::vector<Ref<Object>>& offsets = location == LOCATION_LEFT     ? OffsetRight
                                            : location == LOCATION_CENTER ? OffsetCenter
                                                                          : OffsetLeft;
  const float scale = ScaleOfLetters(), speaker = OnScreen.at(location)->LocalPosition().x / scale,
              high = offsets.at(IsUpright() ? bubbleId : 0)->LocalPosition().y;
  const auto [from, to] = RoomFor(bubbleId);
  const auto width = static_cast<float>(Labels[bubbleId]->Width());
  // If the first speaker is in the middle, leave room for the answer.
  const bool isFirst = bubbleId == 0 && location == LOCATION_CENTER && !IsUpright() && !IsArrival();
  const float left = std::clamp(speaker - (isFirst ? width : width / 2), from, std::max(to - width, from));
  Object &speech = *Labels[bubbleId]->Owner().Parent(), &tail = Tails[bubbleId]->Owner();
  speech.SetLocalPosition(Vec3(left, high, 0) * scale);
  speech.SetLocalScale(Vec3(scale));
  tail.SetLocalPosition({std::clamp(speaker - left, 0.0f, width), tail.LocalPosition().y, 0});
}

bool CutsceneUIController::IsInsideLetter(size_t place) const {
  return place < _typeBuffer.size() && (static_cast<uint8_t>(_typeBuffer[place]) & 0xC0) == 0x80;
}

// The letters appear together with the bubble, because they are unreadable on the dark background.
void CutsceneUIController::RevealBubble(int32_t bubbleId) {
  const Ref<Sprite> bubble = CurrentBubbles[bubbleId];
  if (bubble->Enabled()) return;
  for (const Ref<Widget>& part :
       std::initializer_list<Ref<Widget>>{Labels[bubbleId], Names[bubbleId], Tails[bubbleId], bubble}) {
    part->SetEnabled(true);
    part->SetAlpha(0);
    TweenAlpha::Begin(part->Owner(), CharacterAnimationDuration, 1);
  }
}

void CutsceneUIController::FollowWindow() {
  const Rect window = UIRoot::VisiblePart();
  if (std::exchange(_window, {window.w, window.h}) == Vec2(window.w, window.h)) return;
  for (const Ref<UI3DObject>& card : MarketCards) card->Owner().SetLocalScale(Vec3(ScaleOfPeople()));
  for (int32_t slot = 0; slot < std::ssize(Labels); ++slot) {
    if (Labels[slot]->Enabled() || slot == _activeLabel) PlaceLine(slot);
  }
}

// In upright windows, two heroes fill the width; a hero who is alone is shown larger.
float CutsceneUIController::ScaleOfPeople() const {
  return _scaleForRatio * (IsUpright() && IsArrival() ? 1.5f : 1);
}

void CutsceneUIController::OnFrame() {
  FollowWindow();
  if (!_isAnimating && _activeLabel >= 0) TypeLetters();
  const double now = Clock::SinceStart();
  std::erase_if(_animQueue, [now](const CutsceneAnimation& animation) {
    if (animation.timer > now) return false;
    if (animation.animController) animation.animController->TriggerAction(animation.animAction);
    return true;
  });
}

// Types at most one letter per frame.
void CutsceneUIController::TypeLetters() {
  _timer -= Clock::UnscaledFrameTime();
  RevealBubble(_activeLabel);
  if (_letterCaret < _typeBuffer.size() && _timer < 0) {
    do ++_letterCaret;
    while (IsInsideLetter(_letterCaret));
    Labels[_activeLabel]->SetText(_typeBuffer.substr(0, _letterCaret));
    _timer += LettersPerSecondSpeed;
  }
  if (_letterCaret >= _typeBuffer.size()) EndLine();
}

// Runs once for each line, whether it was typed to the end or not.
void CutsceneUIController::EndLine() {
  _typeBuffer.clear();
  _activeLabel = -1;
  _letterCaret = 0;
  _isWaiting = true;
  _eventManager->QueueEvent(CutsceneManager::ProgressImmediateEventName);
}

// --- heroes

void CutsceneUIController::SetCharacter(int32_t index, const SetCharacterEventData& eventData) {
  _isAnimating = true;
  if (eventData.stayOnScreen) return MoveCharacter(index, eventData);
  if (!MarketCards[index]->TargetSceneObject()) return AnimateIn(index, true, eventData);
  AnimateOut(index, {this, [this, index, eventData] { AnimateIn(index, false, eventData); }});
}

// The hero seems to walk over: the figure in the old place disappears, and a new one starts from there.
void CutsceneUIController::MoveCharacter(int32_t index, const SetCharacterEventData& eventData) {
  MarketCards.at(eventData.oldScreenPos)->ClearObject();
  ++_entrances[eventData.oldScreenPos];
  MarketCards[index]->Owner().SetLocalPosition(OnScreen.at(eventData.oldScreenPos)->LocalPosition());
  AnimateIn(index, false, eventData);
}

void CutsceneUIController::AnimateIn(int32_t index, bool forceOffscreen,
                                     const SetCharacterEventData& eventData) {
  UI3DObject& card = *MarketCards[index];
  if (forceOffscreen) card.Owner().SetLocalPosition(OffScreen[index]->LocalPosition());
  const auto loaded = [this, index, eventData, entrance = ++_entrances[index]] {
    if (entrance == _entrances[index]) OnModelLoaded(index, eventData);
  };
  card.onLoaded.AddOnce({this, loaded});
  card.ReloadObject(eventData.prefab);
}

// Raises small figures and lowers tall ones, so that all faces are near the middle of the card. The ground is
// not visible.
static void BringFaceUp(Object& model) {
  const Ref<Object> head = model.FindChild(TacticalPerformer::TextNode);
  if (!head) return;
  const float usual = -model.Parent()->LocalPosition().y;
  const float high = head->LocalPosition().y * model.LocalScale().y;
  model.SetLocalPosition({0, (usual - high) * 0.6f, 0});
}

void CutsceneUIController::OnModelLoaded(int32_t index, const SetCharacterEventData& eventData) {
  UI3DObject& card = *MarketCards[index];
  const Ref<Object> model = card.TargetSceneObject();
  if (!model) {
    _isAnimating = false;
    return;
  }
  (model->Get<CharacterRank>() ? *model->Get<CharacterRank>() : model->Add<CharacterRank>())
      .SetupRank(eventData.rank);
  if (eventData.enableMaterialOverrides) MaterialOverrideLink::SetupAllBelow(*model, true);
  if (const Ref<Animator> animator = model->GetInTree<Animator>()) {
    OstrelApp& app = App();
    app.GetDynamicAnimationLoader().LoadAnimationStates(
        app.GetAnimationStatesByContextManager().GetStatesFor(CutsceneAnimationContext), animator);
  }
  model->Add<SeenOnce>();

  const float scale = eventData.characterViewEntry ? eventData.characterViewEntry->CutsceneScale() : 1;
  model->SetLocalScale(model->LocalScale() * scale);
  BringFaceUp(*model);
  card.Owner().SetLocalScale(Vec3(ScaleOfPeople()));
  card.SetAlpha(1);

  TweenPosition& entrance =
      TweenPosition::Begin(card.Owner(), CharacterAnimationDuration, OnScreen[index]->LocalPosition());
  entrance.method = TweenMethod::QuadOut;
  const auto arrived = [this, index, eventData] {
    SetAnimation(MarketCards[index]->TargetSceneObject(), eventData.animation, eventData.idleFallback,
                 eventData.animDuration);
    _isAnimating = false;
  };
  entrance.onFinished.AddOnce({this, arrived});
}

void CutsceneUIController::AnimateOut(int32_t index, const Action<>& then) {
  UI3DObject& card = *MarketCards[index];
  TweenPosition& exit =
      TweenPosition::Begin(card.Owner(), CharacterAnimationDuration, OffScreen[index]->LocalPosition());
  exit.method = TweenMethod::QuadIn;
  const auto gone = [this, index, then, entrance = ++_entrances[index]] {
    if (entrance == _entrances[index]) MarketCards[index]->ClearObject();
    then();
  };
  exit.onFinished.AddOnce({this, gone});
}

void CutsceneUIController::SetAnimation(const Ref<Object>& model, const std::string& anim,
                                        const std::string& idleFallback, float duration) {
  const auto controller = model ? model->GetInTree<CharacterAnimationController>() : nullptr;
  if (anim.empty() || !controller) return;
  controller->TriggerAction(anim);
  if (duration > 0 && anim != idleFallback)
    _animQueue.push_back({Clock::SinceStart() + duration, controller, idleFallback});
}
