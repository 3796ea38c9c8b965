#pragma once

#include "engine/toolkit/ScrollView.h"

// On the contents of a scroll view: after a drag, the nearest item moves to the middle.
class UICenterOnChild final : public Component, public ScrollCentering {
 public:
  static void Describe(Type<UICenterOnChild>& type);

  float springStrength = 8;
  float nextPageThreshold = 0;  // a longer drag leads to the next item, even if the old one is nearer
  float Delay = 0;              // between the request and the movement
  bool ByPassDelay = false;     // skips the delay of the next movement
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
  bool _wished = false;  // requested, but no item has been chosen yet
  Vec2 _drag = Vec2(0);  // the drag that has led to the request
  Ref<ScrollView> _scrollView;
  Ref<Object> _centeredObject;
};
