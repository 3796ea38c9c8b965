#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class Label;
class Widget;

// Information on top of everything else. Players see when something large is being downloaded, and whether
// the connection is poor. Outside the public environments, developers also see the frame rate, the tools that
// are measuring, and the build: ./play --debug
class FPSCounterUIController final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "fps.counter";
  static void Describe(Type<FPSCounterUIController>& type);

  static void Show();
  static void Hide();  // only what developers see
  static void Toggle() { IsVisible ? Hide() : Show(); }
  static inline bool IsVisible = false;

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t) override { _heard.End(); }
  void OnFrame() override;

 private:
  void ShowDownload(bool isDownloading);
  void PoorConnectionWhileDownloading(bool isPoorConnection, bool force);
  void CountFrame();
  void ShowCoverage();
  void ShowBattery();
  void ShowQuality();

  // Set by the layout.
  Ref<Object> debugContent;
  Ref<Label> FPSLabel, FarClipLabel, coverageLabel, batteryInfoLabel, batteryDischargeLabel, infoServiceLabel,
      UUIDLabel, buildIdLabel;
  Ref<Label> downloadingLabel;
  Ref<Widget> downloadingContainer, downloadSpinnerContainer, poorConnectionContainer;

  int32_t _frames = 0;
  double _lastTime = 0;
  bool _showsDownload = false;
  float _outdatedFor = 0;  // seconds
  Listening _heard;
};
