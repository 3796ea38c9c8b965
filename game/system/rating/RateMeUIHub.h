#pragma once

#include "game/system/rating/RateMeUIManager.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class SmartUITexture;
class Widget;

// Asks at a good moment whether the player likes the game. Who does is led to where it can be rated, who does
// not to the support.
class RateMeUIHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "rateMe";
  static void Describe(Type<RateMeUIHub>& type);

  // A good moment: the question comes with the next return to the hub, if the configuration names the
  // trigger.
  static void flagForShow(const std::string& triggerName, const std::string& generalReason,
                          const std::string& specifics);
  static bool Show();

  void Setup(const PopupData& data, bool permanent) override;
  void Close() override;
  void RateButtonPress();
  void FeedBackButtonPress();
  void CloseButtonPress();

 private:
  enum class State { Initial, Positive, Negative };
  void GoOnWith(State state);
  Routine ChangeTexts();
  void ShowTexts();
  void Track(const char* button) const;

  Ref<Label> HeaderText, DescriptionText, FeedbackButtonText, RateButtonText;
  Ref<Widget> texts;  // all of them
  Ref<SmartUITexture> CharacterImage;
  Ref<Widget> CloseButton;

  RateMeUIManager::ScreenParams _screen;
  State _state = State::Initial;
};
