#pragma once

#include "game/system/rating/RateMeUIManager.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class SmartUITexture;
class Widget;

// Asks the player at a good moment whether they like the game. A yes leads to the page for ratings, and a no
// to the support.
class RateMeUIHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "rateMe";
  static void Describe(Type<RateMeUIHub>& type);

  // Call this at a good moment. If the configuration contains the trigger, the question appears at the next
  // return to the hub.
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
  Ref<Widget> texts;  // the parent of all texts
  Ref<SmartUITexture> CharacterImage;
  Ref<Widget> CloseButton;

  RateMeUIManager::ScreenParams _screen;
  State _state = State::Initial;
};
