#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "game/ui/kit/rewards/IUIStates.h"

class Grid;
class Label;
class ScrollView;
class Tween;
class Widget;

// The opening animation of a screen of rewards. First the title appears, then the stars that are switched on,
// one by one. Then the title moves up for the body and its rewards. At first, title and body are hidden.
class RewardsAnimationController : public Component, public IUIStates {
 public:
  static void Describe(Type<RewardsAnimationController>& type);

  void SetVisible(bool visible, Action<> callback = {}, bool immediate = false) final;
  // Also plays the sound. This is also for screens that show their stars in another way.
  static void LaunchGlowStarVFX(const std::string& effect, Widget& star);

  void OnCreated() override;

 protected:
  // Tweens that begin at the present state of the widget.
  static Tween& Scale(Widget& widget, float to, float seconds);
  static void Fade(Widget& widget, float to, float seconds);
  static void Move(Widget& widget, Vec3 to, float seconds);

  // The whole animation, and its final state.
  virtual Routine Play(Action<> callback);
  virtual void ShowFinalState();

  void SetTheStage();
  Routine StrikeTitle();
  Routine BringOnStars();
  void LiftTitle();       // to its place above the body
  Routine SettleTitle();  // with its echoes

  AssetId vfxStarPrefab;
  Vec3 BodyEndPosition{0, -28, 0}, TitleContainterEndPosition{0, 262, 0};
  Ref<Widget> TitleContainer, TitleBackground, StarContainer, Body;
  Ref<Label> Title, SecondTitle, ThirdTitle;  // the other two are its echoes
  std::vector<Ref<Widget>> Stars;

 private:
  using Elements = std::vector<Ref<IUIStates>>;

  Elements Currencies() const;
  Elements Rewards() const;
  std::vector<Ref<Widget>> EarnedStars() const;
  Routine BringOnBody();

  Ref<Grid> currencyGrid;      // elements in here appear one after the other
  Ref<ScrollView> scrollList;  // all others in here appear at once
};
