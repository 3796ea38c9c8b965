#pragma once

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/cellar/EventManager.h"
#include "game/ui/framework/UIElement.h"

class FadeToColorController;

// The first screen: shown while the game starts, with what it is doing and how far the download has come.
class BootScreenHub final : public UIElement, public IEventListener {
 public:
  static constexpr EventName<> ClearDownloadStateEventName{"CLEAR_DOWNLOAD"};
  static constexpr EventName<std::string> SetStatusMessageEventName{"SET_STATUS_MESSAGE"};  // a text's id
  static void Describe(Type<BootScreenHub>& type);

  // --- set by the layout
  Ref<Object> PreLoading, MainLoading;
  Ref<Label> uuidLabel, statusMessageLabel, downloadBytesLabel, progressLabel;
  Ref<ProgressBar> progressBar;

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  bool HandleEvent(const IEvent& event) override;
  void OnFrame() override;

  void ClearDownloadState();
  void UpdateProgressBarText();

 private:
  static Routine Uncover(Ref<FadeToColorController> cover);
  void ReadProgress();
  void ShowBytes();
  void SetProgress(float value);

  int64_t _lastSize = 0;  // of the whole download, in bytes; 0 while it is not known
  float _progress = 0;
  bool _allowUpdating = true;  // not right after a new download has begun: its numbers are the old one's
};
