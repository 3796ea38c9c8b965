#pragma once

#include "game/cellar/Fields.h"
#include "game/ui/kit/rewards/LastingWidgetEffect.h"

class Label;
class Sprite;
class VFXBase;
enum class DailyDripState : int32_t;

// The sign over the well: how full it is, and what has just been drawn from it.
class DailyDripUIController final : public Component {
 public:
  static void Describe(Type<DailyDripUIController>& type);

  void AnswerTap();  // at once, and not only when the server does
  void ShowGain(const std::string& text);
  void CelebrateUnlock();

  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void Refresh(std::optional<DailyDripState> state);
  void PlayOnce(const std::string& effect, const Action<VFXBase&>& onStarted = {});

  Ref<Sprite> icon;
  Ref<Label> label, gain;
  Ref<Object> sign;  // all but the gain
  Ref<Object> tap;   // on a sign that has something to give; otherwise what lies behind takes it
  Ref<Widget> FXContainer;
  SpriteId activeSprite, maxSprite;

  // The one that is shown. Empty while the room is closed, or the tutorial points at something.
  std::optional<DailyDripState> _dripState;
  bool _refreshed = false;
  LastingWidgetEffect _effect;
};
