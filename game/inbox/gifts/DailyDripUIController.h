#pragma once

#include "game/cellar/Fields.h"
#include "game/ui/kit/rewards/LastingWidgetEffect.h"

class Label;
class Sprite;
class VFXBase;
enum class DailyDripState : int32_t;

// The sign above the well: how full it is, and what the player has just collected.
class DailyDripUIController final : public Component {
 public:
  static void Describe(Type<DailyDripUIController>& type);

  void AnswerTap();                         // plays an effect at once, before the server replies
  void OnRefused() { _refreshed = false; }  // brings back the lasting effect, which the tap has ended
  void ShowGain(const std::string& text);
  void CelebrateUnlock();

  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void Refresh(std::optional<DailyDripState> state);
  void PlayOnce(const std::string& effect, const Action<VFXBase&>& onStarted = {});

  Ref<Sprite> icon;
  Ref<Label> label, gain;
  Ref<Object> sign;  // everything except `gain`
  Ref<Object> tap;   // only on while there is something to collect; otherwise taps go to what is behind
  Ref<Widget> FXContainer;
  SpriteId activeSprite, maxSprite;

  // The one that is shown. Empty while the room is closed, or the tutorial points at something.
  std::optional<DailyDripState> _dripState;
  bool _refreshed = false;
  LastingWidgetEffect _effect;
};
