#pragma once

#include "engine/toolkit/Sprite.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/Listening.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/framework/UIElement.h"

class CharacterAnimationController;
class FloatersUIController;
class Label;
class UI3DObject;
class UIButton;

struct CutsceneScreenParams {
  bool allowTransparency = true;  // the game is visible behind it; if not, a new hero arrives
};

// The screen for cutscenes: up to three heroes, and their lines, which are typed letter by letter.
class CutsceneUIController final : public UIElement, public IInputReceiver {
 public:
  static constexpr std::string_view UIKey = "cutscenes.main";
  static constexpr EventName<> EVENT_CUTSCENE_STARTED{"CutsceneStarted"};
  static constexpr EventName<bool> EVENT_CUTSCENE_ENDED{"CutsceneEndend"};  // the speakers have left
  static constexpr const char* CutsceneAnimationContext = "Cutscene";
  static constexpr std::string_view NormalTalkBubble = "ostrel_talkbubble";
  static constexpr int32_t LOCATION_LEFT = 0, LOCATION_CENTER = 1, LOCATION_RIGHT = 2;
  static constexpr float LettersPerSecondSpeed = 1.0f / 30;  // seconds for each letter
  static constexpr float CharacterAnimationDuration = 0.4f;
  static void Describe(Type<CutsceneUIController>& type);

  struct HeroScaleByRatio {
    AspectRatio::Ratio ratio{};
    float scale = 1;
    static void Describe(Type<HeroScaleByRatio>& type);
  };

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;
  void OnFrame() override;
  int32_t InputReceiverPriority() const override {
    return static_cast<int32_t>(InputProcessorPriority::Cutscenes);
  }
  void OnProcessInput(InputType input) override;

  void OnTapContinue();  // a tap anywhere: shows the whole line, or continues
  void OnNextClicked();
  void OnSkipContinue();

 private:
  struct CutsceneAnimation {
    double timer;
    Ref<CharacterAnimationController> animController;
    std::string animAction;
  };

  void Listen();
  void RegisterAsInputReceiver();
  void UnregisterAsInputReceiver();
  void CloseSkipConfirmation();
  bool IsArrival() const { return sky->ActiveSelf(); }  // a new hero, alone in front of the sky
  void Track(const char* what) const;

  void TurnPage();
  void HideEverything();
  void ShowButtons(bool next, bool done, bool skip);
  void ShowLine(const ShowNextLineEventData& line);
  void PlaceLine(int32_t slot);
  std::pair<float, float> RoomFor(int32_t slot) const;
  void SetBubbleDirection(int32_t bubbleId, int32_t location);
  void FollowWindow();
  float ScaleOfPeople() const;
  bool IsInsideLetter(size_t place) const;  // in the line that is being typed
  void RevealBubble(int32_t bubbleId);
  void TypeLetters();
  void EndLine();

  void SetCharacter(int32_t index, const SetCharacterEventData& eventData);
  void MoveCharacter(int32_t index, const SetCharacterEventData& eventData);
  void AnimateIn(int32_t index, bool forceOffscreen, const SetCharacterEventData& eventData);
  void OnModelLoaded(int32_t index, const SetCharacterEventData& eventData);
  void AnimateOut(int32_t index, const Action<>& then = {});
  void SetAnimation(const Ref<Object>& model, const std::string& anim, const std::string& idleFallback,
                    float duration);
  void DismissCutscene();

  std::vector<HeroScaleByRatio> scaleRatios;
  std::vector<Ref<Sprite>> letterboxParts;
  Ref<UIButton> NextButton, DoneButton, SkipButton;
  std::vector<Ref<Label>> Labels, Names;
  std::vector<Ref<Sprite>> Bubbles, SarvulethBubbles, Tails;
  std::vector<Ref<UI3DObject>> MarketCards;
  Ref<Widget> scrim;
  Ref<Object> place, sky;  // light the figures: the place behind the scene, or a separate sky
  std::vector<Ref<Object>> OnScreen, OffScreen;  // the places of the heroes, and where they wait
  // The height of each text and its distance from the middle, for each place of the speaker.
  std::vector<Ref<Object>> OffsetLeft, OffsetRight, OffsetCenter;

  float _scaleForRatio = 1;
  Ref<EventManager> _eventManager;
  Listening _heard;  // until it is dismissed; while it fades out, the next cutscene may begin
  std::vector<Ref<Sprite>> CurrentBubbles;
  float _timer = 0;                          // until the next letter
  std::vector<ShowNextLineEventData> _said;  // the text of each bubble
  WidgetSize _roomForText;
  Vec2 _window = Vec2(0);
  std::string _typeBuffer;
  int32_t _activeLabel = -1;
  size_t _letterCaret = 0;
  std::vector<CutsceneAnimation> _animQueue;
  std::array<int32_t, 3> _entrances{};  // counts the arrivals at each place; only the last one matters
  bool _isAnimating = false, _isDismissed = false;
  bool _isWaiting = false;  // for the next line, or for the player at the end of a page
  Ref<FloatersUIController> _floaters;
  std::string _confirmSkipPopupGuid;
};
