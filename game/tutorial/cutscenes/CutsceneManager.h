#pragma once

#include "engine/objects/Routine.h"
#include "game/assets/PreloadManager.h"
#include "game/cellar/Listening.h"
#include "game/data/tables/CharacterViewData.h"

class OstrelApp;

// A hero comes to stand at one of the three places of the screen; without a model, whoever stands there goes.
struct SetCharacterEventData {
  std::string prefab, animation, idleFallback;
  int32_t rank = 1;
  CharacterViewData::Entry characterViewEntry;
  float animDuration = 0;
  bool stayOnScreen = false;  // it only moves here, from the old place
  int32_t oldScreenPos = -1;
  bool enableMaterialOverrides = false;
};

struct AnimationEventData {
  int32_t position = 0;
  std::string animation, idleFallback;
  float duration = 0;
};

// Texts are ready to show.
struct ShowNextLineEventData {
  std::string localizedText, localizedName;
  int32_t sideOfScreen = 0;
  std::string talkBubbleSprite;
};

// Plays short scenes over whatever is shown: pages of lines, which bring heroes and have them speak. It keeps
// the progress and tells the screen by events what to show; the screen tells it when to go on.
class CutsceneManager final : public Tracked {
 public:
  // --- from here to the screen
  static constexpr EventName<> ShowNextButtonEventName{"CutsceneShowNextButton"};
  static constexpr EventName<> ShowFinishButtonEventName{"CutsceneShowFinishButton"};
  static constexpr EventName<ShowNextLineEventData> ShowNextLineEventName{"CutsceneShowLine"};
  static constexpr EventName<> HideCutsceneUIEventName{"CutsceneHideUI"};
  static constexpr EventName<AnimationEventData> ChangeCutsceneAnimationEventName{"CutsceneChangeAnimUI"};
  static constexpr std::array<EventName<SetCharacterEventData>, 3> SetCharacterUIEventName{
      {{"CutsceneShowLeftCharacterUI"}, {"CutsceneShowMiddleCharacterUI"}, {"CutsceneShowRightCharacterUI"}}};
  // --- and back
  static constexpr EventName<> NextButtonEventName{"CutsceneNext"};
  static constexpr EventName<bool> StartCutsceneEventName{"CutsceneStart"};
  static constexpr EventName<> DismissCutsceneEventName{"CutsceneFinish"};
  static constexpr EventName<> ProgressImmediateEventName{"CutsceneProgressImmediate"};
  static constexpr EventName<> ClosedCutsceneEventName{"CutsceneClosed"};

  struct Line {
    std::string CharacterProtoId, LocalizedText, Animation, IdleFallback, TalkBubbleSprite;
    int32_t PositionNode = -1, Rank = 1;  // -1 leaves everybody where they are
    float Duration = -1;                  // until the fallback; never at 0 and below
    bool EnableMaterialOverride = false;
    static Line FromJson(const Json::Value& json);
  };
  struct Page {
    std::vector<Line> Lines;
  };
  struct Book {
    std::vector<Page> Pages;
    PreloadTask::Assets Handles;  // the heroes, if they were to be there from the start
  };
  struct CutsceneProgress {
    bool isLoaded = false;
    std::shared_ptr<const Book> book;
    size_t page = 0;
    int32_t line = -1;  // the last one that has begun
    std::string name;
    std::array<std::string, 3> characterProtoId, characterAnims;  // who stands where, doing what
    Action<> onPlayComplete;
  };

  void Setup(OstrelApp& app);
  void Teardown();
  void OnUpdate();

  // One at a time. Who asks while another scene plays is called back at once.
  void PlayCutscene(const std::string& sceneName, Action<> onPlayComplete, bool preloadCharacters,
                    bool allowTransparency, int32_t extraFlags);
  // For a routine that goes on when it is over; at once without a name.
  Routine PlayAndWait(std::string sceneName, bool preloadCharacters, bool allowTransparency,
                      int32_t extraFlags);
  // Null for a scene that is missing or has no page.
  void LoadCutscene(const std::string& sceneName, Action<const std::shared_ptr<const Book>&> onSceneLoaded,
                    bool preloadCharacters);
  std::vector<std::string> ModelsOf(const Book& book) const;  // of everybody who speaks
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
