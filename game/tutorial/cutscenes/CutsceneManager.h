#pragma once

#include "engine/objects/Routine.h"
#include "game/assets/PreloadManager.h"
#include "game/cellar/Listening.h"
#include "game/data/tables/CharacterViewData.h"

class OstrelApp;

// Puts a hero in one of the three places on the screen. Without a model, the hero who is there leaves.
struct SetCharacterEventData {
  std::string prefab, animation, idleFallback;
  int32_t rank = 1;
  CharacterViewData::Entry characterViewEntry;
  float animDuration = 0;
  bool stayOnScreen = false;  // only moves here from `oldScreenPos`
  int32_t oldScreenPos = -1;
  bool enableMaterialOverrides = false;
};

struct AnimationEventData {
  int32_t position = 0;
  std::string animation, idleFallback;
  float duration = 0;
};

// The texts are already translated.
struct ShowNextLineEventData {
  std::string localizedText, localizedName;
  int32_t sideOfScreen = 0;
  std::string talkBubbleSprite;
};

// Plays short cutscenes on top of the current screen: pages of lines, in which heroes appear and speak. It
// sends events that tell the screen what to show, and gets others when the player continues.
class CutsceneManager final : public Tracked {
 public:
  // --- events for the screen
  static constexpr EventName<> ShowNextButtonEventName{"CutsceneShowNextButton"};
  static constexpr EventName<> ShowFinishButtonEventName{"CutsceneShowFinishButton"};
  static constexpr EventName<ShowNextLineEventData> ShowNextLineEventName{"CutsceneShowLine"};
  static constexpr EventName<> HideCutsceneUIEventName{"CutsceneHideUI"};
  static constexpr EventName<AnimationEventData> ChangeCutsceneAnimationEventName{"CutsceneChangeAnimUI"};
  static constexpr std::array<EventName<SetCharacterEventData>, 3> SetCharacterUIEventName{
      {{"CutsceneShowLeftCharacterUI"}, {"CutsceneShowMiddleCharacterUI"}, {"CutsceneShowRightCharacterUI"}}};
  // --- events from the screen
  static constexpr EventName<> NextButtonEventName{"CutsceneNext"};
  static constexpr EventName<bool> StartCutsceneEventName{"CutsceneStart"};
  static constexpr EventName<> DismissCutsceneEventName{"CutsceneFinish"};
  static constexpr EventName<> ProgressImmediateEventName{"CutsceneProgressImmediate"};
  static constexpr EventName<> ClosedCutsceneEventName{"CutsceneClosed"};

  struct Line {
    std::string CharacterProtoId, LocalizedText, Animation, IdleFallback, TalkBubbleSprite;
    int32_t PositionNode = -1, Rank = 1;  // -1: nobody moves
    float Duration = -1;                  // until IdleFallback plays; 0 or less: never
    bool EnableMaterialOverride = false;
    static Line FromJson(const Json::Value& json);
  };
  struct Page {
    std::vector<Line> Lines;
  };
  struct Book {
    std::vector<Page> Pages;
    PreloadTask::Assets Handles;  // the heroes, if they were loaded in advance
  };
  struct CutsceneProgress {
    bool isLoaded = false;
    std::shared_ptr<const Book> book;
    size_t page = 0;
    int32_t line = -1;  // the last one that has started
    std::string name;
    std::array<std::string, 3> characterProtoId, characterAnims;  // for each place
    Action<> onPlayComplete;
  };

  void Setup(OstrelApp& app);
  void Teardown();
  void OnUpdate();

  // Plays one cutscene at a time. If another one is playing, it calls back at once.
  void PlayCutscene(const std::string& sceneName, Action<> onPlayComplete, bool preloadCharacters,
                    bool allowTransparency, int32_t extraFlags);
  // For routines that continue after the cutscene. Returns at once if the name is empty.
  Routine PlayAndWait(std::string sceneName, bool preloadCharacters, bool allowTransparency,
                      int32_t extraFlags);
  Routine WaitUntilSpeakersLeave() const;  // which takes a moment after the cutscene
  // Passes null if the cutscene does not exist or has no pages.
  void LoadCutscene(const std::string& sceneName, Action<const std::shared_ptr<const Book>&> onSceneLoaded,
                    bool preloadCharacters);
  std::vector<std::string> ModelsOf(const Book& book) const;  // of all speakers
  const CutsceneProgress* CurrentCutscene() const { return _currentCutscene.get(); }

 private:
  void OnSceneLoaded(const std::shared_ptr<const Book>& book);
  void ProgressCutscene();
  void TakeLine(const Line& line);
  void SetCharacter(const Line& line, const CharacterViewData::Entry& view);
  void TurnPage();
  void Finish();

  Listening _heard;
  std::shared_ptr<CutsceneProgress> _currentCutscene;
  std::unique_ptr<PreloadTask> _preloadTask;
  bool _waitForTyping = false;
};
