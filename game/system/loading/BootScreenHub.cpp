#include "game/system/loading/BootScreenHub.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "engine/toolkit/Tweens.h"
#include "game/assets/AssetManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/popups/FadeToColorController.h"

namespace {

const Json::Registered<BootScreenHub> registered;

constexpr float barSpeed = 0.3f;  // part of the bar per second
constexpr Color black{0, 0, 0, 1};

std::string Megabytes(double bytes) {
  return Culture::Format(bytes / 1'000'000, "N1");
}

}  // namespace

void BootScreenHub::Describe(Type<BootScreenHub>& type) {
  type.Base<UIElement>();
  type.Field("PreLoading", &BootScreenHub::PreLoading);
  type.Field("MainLoading", &BootScreenHub::MainLoading);
  type.Field("uuidLabel", &BootScreenHub::uuidLabel);
  type.Field("statusMessageLabel", &BootScreenHub::statusMessageLabel);
  type.Field("downloadBytesLabel", &BootScreenHub::downloadBytesLabel);
  type.Field("progressLabel", &BootScreenHub::progressLabel);
  type.Field("progressBar", &BootScreenHub::progressBar);
}

void BootScreenHub::OnEnter(int32_t, const std::any&) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  if (const Ref<FadeToColorController> cover = app->GetSceneCover()) Start(Uncover(cover));
  uuidLabel->SetText(app->GetMaskedUUID());
  if (PreLoading) PreLoading->SetActive(false);
  MainLoading->SetActive(true);
  MainLoading->Get<Area>()->SetAlpha(0);
  SetProgress(0);
  TweenAlpha::Begin(*MainLoading, 0.2f, 1);
  app->GetEventManager().AddListener(this, ClearDownloadStateEventName);
  app->GetEventManager().AddListener(this, SetStatusMessageEventName);
  app->GetAssetManager().StartDownloadProgressWindow();
  statusMessageLabel->SetText(T("tf_loading_wait"));
}

// Fades in from black after the first frame.
Routine BootScreenHub::Uncover(Ref<FadeToColorController> cover) {
  cover->FadeOut(black, 0, {});
  co_await NextFrame();
  if (cover) cover->FadeIn(black, FadeToColorController::STANDARD_FADE_DURATION, {});
}

void BootScreenHub::OnExit(int32_t) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  app->GetEventManager().DetachListener(this, ClearDownloadStateEventName);
  app->GetEventManager().DetachListener(this, SetStatusMessageEventName);
}

bool BootScreenHub::HandleEvent(const IEvent& event) {
  if (event.Is(ClearDownloadStateEventName)) {
    ClearDownloadState();
    return true;
  }
  const std::string* text = event.Read(SetStatusMessageEventName);
  if (!text) return false;
  statusMessageLabel->Owner().SetActive(true);
  statusMessageLabel->SetText(T(*text));
  return true;
}

void BootScreenHub::ClearDownloadState() {
  _lastSize = 0;
  _progress = 0;
  _allowUpdating = false;
  SetProgress(0);
  OstrelApp& app = App();
  app.AddTask(Action<>(this, [this] { _allowUpdating = true; }), 1, false);
  app.GetAssetManager().StartDownloadProgressWindow();
}

// --- the bar

void BootScreenHub::OnFrame() {
  ReadProgress();
  ShowBytes();
  if (_progress > progressBar->Value())
    SetProgress(std::min(progressBar->Value() + Clock::FrameTime() * barSpeed, _progress));
}

// All bundles of a battle count as one download, including the pauses between them.
static bool IsDownloading(OstrelApp& app) {
  const Ref<BattleStage> stage = app.GetBattleManager().Stage();
  if (stage && stage->BattleAssetManager().Active()) return stage->BattleAssetManager().Started();
  return app.GetAssetManager().Downloading();
}

void BootScreenHub::ReadProgress() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !_allowUpdating || !IsDownloading(*app)) return;
  const AssetManager::Progress now = app->GetAssetManager().GetDownloadProgress();
  if (now.fraction > 0) _progress = now.fraction;
  if (_lastSize == 0) _lastSize = now.totalBytes;
}

void BootScreenHub::ShowBytes() {
  for (const std::unique_ptr<Object>& child : progressBar->Owner().Children())
    child->SetActive(_lastSize > 0);
  if (_lastSize <= 0) return downloadBytesLabel->SetText("");
  const auto total = static_cast<double>(_lastSize);
  downloadBytesLabel->SetText(
      T("tf_loading_prog", {{"1", Megabytes(total * progressBar->Value())}, {"2", Megabytes(total)}}));
}

void BootScreenHub::SetProgress(float value) {
  progressBar->SetValue(value);
  UpdateProgressBarText();
}

void BootScreenHub::UpdateProgressBarText() {
  progressLabel->SetText(std::to_string(static_cast<int32_t>(progressBar->Value() * 100)) + "%");
}
