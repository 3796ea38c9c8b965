#pragma once

#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "game/cellar/EventManager.h"
#include "game/ui/framework/UIElement.h"

class FadeToColorController;

// The first screen, shown while the game starts: what it is doing, and the progress of the download.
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

  int64_t _lastSize = 0;  // of the whole download, in bytes; 0 if unknown
  float _progress = 0;
  bool _allowUpdating = true;  // false at the start of a new download, while the numbers are still old
};
