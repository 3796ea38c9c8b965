#pragma once

#include "engine/toolkit/ScrollView.h"

// On the content of a scroll view: after a drag the item that is nearest comes to the middle.
class UICenterOnChild final : public Component, public ScrollCentering {
 public:
  static void Describe(Type<UICenterOnChild>& type);

  float springStrength = 8;
  float nextPageThreshold = 0;  // a longer drag leads to the next item, however near the old one is
  float Delay = 0;              // between the wish and the movement
  bool ByPassDelay = false;     // the next time
  Action<> onFinished;
  Action<Ref<Object>> onCenter;

  void Recenter();
  void CenterOn(const Ref<Object>& target);  // at once
  bool FinishedRecenter() const { return _finishedRecenter; }
  void SetFinishedRecenter(bool finished);
  Ref<Object> CenteredObject() const { return _centeredObject; }

  bool MayCenter() const override { return Enabled() && Owner().Active(); }
  bool IsPassDelay() const override;
  float PageThreshold() const override { return std::abs(nextPageThreshold); }
  void UpdateRecenter() override;

  void OnFirstFrame() override;
  void OnLateFrame() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  bool FindScrollView();
  void OnDragFinished();
  void OnSpringArrived();
  Ref<Object> ChooseTarget(Vec3 pickingPoint);
  void CenterOn(const Ref<Object>& target, Vec3 panelCenter);

  double _startRecenter = 0;
  bool _finishedRecenter = false;
  bool _wished = false;  // and no item was chosen since
  Vec2 _drag = Vec2(0);  // that ended in the wish
  Ref<ScrollView> _scrollView;
  Ref<Object> _centeredObject;
};
