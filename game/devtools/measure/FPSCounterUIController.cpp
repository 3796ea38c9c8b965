#include "game/devtools/measure/FPSCounterUIController.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/assets/AssetManager.h"
#include "game/assets/Platforms.h"
#include "game/assets/quality/QualityDetection.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/AspectRatio.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/BatteryMonitor.h"
#include "game/devtools/measure/BatteryUsageTool.h"
#include "game/devtools/measure/FillrateTool.h"
#include "game/net/client/InfoService.h"
#include "game/net/session/NetworkManager.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<FPSCounterUIController> registered;

namespace {

constexpr double updateInterval = 0.5;
constexpr float fadeTime = 0.14f;
// In seconds. Shorter downloads are not worth showing, and one download is often followed by the next.
constexpr float patience = 1, afterglow = 2;

// The hours start again after a day.
std::string HoursAndMinutes(float seconds) {
  const int32_t minutes = TruncateToInt(seconds / 60);
  const auto twoDigits = [](int32_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  return twoDigits(minutes / 60 % 24) + "h:" + twoDigits(minutes % 60) + "m";
}

void ShowText(Label& label, const std::string& text) {
  label.SetEnabled(!text.empty());
  if (!text.empty()) label.SetText(text);
}

// The round corners of wide screens would cover the frame rate.
void MakeRoomForRoundCorners(const Object& line) {
  const bool isWide = AspectRatio::OfWindow() == AspectRatio::Ratio::r_20_9;
  line.Get<Widget>()->anchors.left.offset = isWide ? 40 : 0;
}

}  // namespace

void FPSCounterUIController::Describe(Type<FPSCounterUIController>& type) {
  type.Base<UIElement>();
  type.Field("debugContent", &FPSCounterUIController::debugContent);
  type.Field("FPSLabel", &FPSCounterUIController::FPSLabel);
  type.Field("FarClipLabel", &FPSCounterUIController::FarClipLabel);
  type.Field("coverageLabel", &FPSCounterUIController::coverageLabel);
  type.Field("batteryInfoLabel", &FPSCounterUIController::batteryInfoLabel);
  type.Field("batteryDischargeLabel", &FPSCounterUIController::batteryDischargeLabel);
  type.Field("infoServiceLabel", &FPSCounterUIController::infoServiceLabel);
  type.Field("UUIDLabel", &FPSCounterUIController::UUIDLabel);
  type.Field("buildIdLabel", &FPSCounterUIController::buildIdLabel);
  type.Field("downloadingLabel", &FPSCounterUIController::downloadingLabel);
  type.Field("downloadingContainer", &FPSCounterUIController::downloadingContainer);
  type.Field("downloadSpinnerContainer", &FPSCounterUIController::downloadSpinnerContainer);
  type.Field("poorConnectionContainer", &FPSCounterUIController::poorConnectionContainer);
}

// --- on and off

void FPSCounterUIController::Show() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  IsVisible = true;
  app->GetUIManager().QueueReplaceLayer(UILayerEnums::FPSCounterLayer, std::string(UIKey));
}

void FPSCounterUIController::Hide() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || InfoService::isExternalEnvironment) return;
  IsVisible = false;
  app->GetUIManager().DismissAllFromLayer(UILayerEnums::FPSCounterLayer);
}

void FPSCounterUIController::OnEnter(int32_t, const std::any&) {
  const auto tellOfPoorLine = [this] { PoorConnectionWhileDownloading(true, false); };
  _heard.On(App().GetEventManager(), NetworkManager::PoorNetworkConditionEventName, {this, tellOfPoorLine});
  const bool arePicturesTaken = !RenderingInstrumentation::ScreenshotSaveDir.empty();
  debugContent->SetActive(!InfoService::isExternalEnvironment && !arePicturesTaken);
  infoServiceLabel->SetText("Info-Service: " + InfoService::gameServerEnvName);
  UUIDLabel->SetText("UUID: " + App().GetMaskedUUID());
  buildIdLabel->SetText("Build Id: " + App().GetBuildId());
  _lastTime = Clock::SinceStart();
}

void FPSCounterUIController::OnFrame() {
  ShowDownload(App().GetAssetManager().Downloading() || App().GetDataManager().Downloading());
  if (!debugContent->ActiveSelf()) return;
  MakeRoomForRoundCorners(*debugContent);
  CountFrame();
  ShowCoverage();
  ShowBattery();
  ShowQuality();
}

// --- for everybody

void FPSCounterUIController::ShowDownload(bool isDownloading) {
  Object& sign = downloadingContainer->Owner();
  if (!_showsDownload && downloadingContainer->Alpha() == 0) sign.SetActive(false);
  _outdatedFor = isDownloading == _showsDownload ? 0 : _outdatedFor + Clock::UnscaledFrameTime();
  if (_outdatedFor < (isDownloading ? patience : afterglow)) return;
  _showsDownload = isDownloading;
  sign.SetActive(true);
  TweenAlpha::Begin(sign, fadeTime, isDownloading ? 1 : 0);
  if (!isDownloading) return;
  downloadingLabel->SetText(T("tf_downloading_" + App().GetLocalizationManager().LanguageToUse()));
  PoorConnectionWhileDownloading(false, true);
}

void FPSCounterUIController::PoorConnectionWhileDownloading(bool isPoorConnection, bool force) {
  const float seconds = force ? 0 : fadeTime;
  TweenAlpha::Begin(downloadSpinnerContainer->Owner(), seconds, isPoorConnection ? 0 : 1);
  TweenAlpha::Begin(poorConnectionContainer->Owner(), seconds, isPoorConnection ? 1 : 0);
}

// --- for developers

void FPSCounterUIController::CountFrame() {
  ++_frames;
  const double seconds = Clock::SinceStart() - _lastTime;
  if (seconds <= updateInterval) return;
  const int32_t most = App().GetQualitySettingsManager().FrameRate();
  const auto rate = static_cast<int32_t>(std::ceil(std::exchange(_frames, 0) / seconds));
  FPSLabel->SetText(std::to_string(std::min(rate, most)) + " FPS");
  _lastTime += seconds;
}

void FPSCounterUIController::ShowCoverage() {
  const Ref<FillrateTool> tool = FillrateTool::SharedInstance;
  ShowText(*coverageLabel,
           tool ? "Coverage: " + std::to_string(TruncateToInt(tool->CurrentCoverage())) + "%" : "");
}

void FPSCounterUIController::ShowBattery() {
  const Ref<BatteryUsageTool> tool = App().GetBatteryMonitor()->BatteryTool();
  const float empty = tool ? tool->EstimateTotalBatteryDurationCompleteSession() : 0;
  ShowText(*batteryInfoLabel, empty > 0 ? "Battery Life: " + HoursAndMinutes(empty) : "");
  ShowText(*batteryDischargeLabel,
           tool ? "Battery Discharge Rate: " + std::string(Json::NameOf(tool->EstimateDischargeRate())) : "");
}

void FPSCounterUIController::ShowQuality() {
  constexpr std::string_view platform = "Android";
  std::string bundles = Platforms::SavedBundleType;
  if (bundles.starts_with(platform)) bundles.erase(0, platform.size());
  FarClipLabel->SetText(std::string(Json::NameOf(QualityDetection::GetQualitySettingCached())) + " " +
                        bundles);
}
