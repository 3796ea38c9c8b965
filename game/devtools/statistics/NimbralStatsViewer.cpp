#include "game/devtools/statistics/NimbralStatsViewer.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "engine/objects/Object.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/statistics/NimbralStatsScreen.h"
#include "game/net/client/NimbralNet.h"
#include "game/ui/framework/UIManager.h"

namespace {

// For example, removes the value from "casToken": "abc".
void MaskSecrets(std::string& text) {
  for (const std::string_view name : {"oken\"", "UUID\"", "password\""}) {
    for (size_t at = text.find(name); at != text.npos; at = text.find(name, at)) {
      at += name.size();
      const size_t begin = text.find_first_not_of(" \t\r\n:", at);
      if (begin == text.npos || text[begin] != '"' || text.find(':', at) >= begin) continue;
      const size_t end = std::min(text.find('"', begin + 1), text.size());
      text.replace(begin + 1, end - begin - 1, "****");
    }
  }
}

struct NimbralStats final : DeveloperTool {
  void Start(OstrelApp&) override { NimbralStatsViewer::SetStatsVisisble(true); }
};

const Json::Registered<NimbralStatsViewer> registered;
const Json::Registered<NimbralStats> tool;

Ref<NimbralStatsViewer> Existing() {
  const Ref<Object> host = OstrelApp::Host();
  return host ? host->Get<NimbralStatsViewer>() : nullptr;
}

}  // namespace

bool NimbralStatsViewer::StatsVisisble() {
  const Ref<NimbralStatsViewer> viewer = Existing();
  return viewer && viewer->showStats;
}

void NimbralStatsViewer::SetStatsVisisble(bool value) {
  const Ref<Object> host = OstrelApp::Host();
  if (!host) return;
  if (value && !Existing()) host->Add<NimbralStatsViewer>();
  if (const Ref<NimbralStatsViewer> viewer = Existing()) viewer->showStats = value;
}

// --- texts

std::string NimbralStatsViewer::BytesToString(int64_t bytes) {
  constexpr std::array<const char*, 5> units{"b", "kb", "mb", "gb", "tb"};
  float value = static_cast<float>(bytes);
  size_t unit = 0;
  for (; value > 1024 && unit + 1 < units.size(); ++unit) value /= 1024;
  return Culture::Format(value, unit == 0 ? "N0" : "N1") + units[unit];
}

std::string NimbralStatsViewer::DurationToString(int64_t milliseconds) {
  const int64_t length = std::abs(milliseconds), seconds = length / 1000, days = seconds / 86400;
  std::array<char, 40> text{};
  std::snprintf(text.data(), text.size(), "%02d:%02d:%02d", static_cast<int>(seconds / 3600 % 24),
                static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
  std::string all =
      (milliseconds < 0 ? "-" : "") + (days > 0 ? std::to_string(days) + "." : "") + text.data();
  if (length % 1000 == 0) return all;
  std::snprintf(text.data(), text.size(), ".%03d0000", static_cast<int>(length % 1000));
  return all + text.data();
}

std::string NimbralStatsViewer::ProgressToString(float progress) {
  constexpr int32_t length = 20;
  const int32_t done = std::clamp(static_cast<int32_t>(progress * length), 0, length);
  return "[" + std::string(done, '=') + std::string(length - done, '_') + "]";
}

std::string NimbralStatsViewer::DataToString(const std::string& data) {
  constexpr size_t longest = 8192;
  std::string shown = data;
  if (shown.size() > longest) {
    shown.resize(longest - 3);
    shown += "...";
  }
  MaskSecrets(shown);
  constexpr std::string_view lineBreak = "\\n";
  for (size_t at; (at = shown.find(lineBreak)) != shown.npos;) shown.replace(at, lineBreak.size(), "\n");
  return shown;
}

// --- every frame

void NimbralStatsViewer::OnFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || app->IsRestarting() || !app->HasGottenThroughLoad()) return;
  if (!showStats) return Hide();
  app->GetNimbralNet().TransactionEngine().TrackStats();  // a restart turns this off
  DrawNimbralStats(app->GetNimbralNet());
}

void NimbralStatsViewer::Hide() {
  if (_screen) App().GetUIManager().RemoveFromLayer(UILayerEnums::DebugLayer, &_screen->Owner());
  _drawnAt = 0;
}

// Often enough to follow, but slowly enough to read.
void NimbralStatsViewer::DrawNimbralStats(const NimbralNet& net) {
  constexpr double interval = 0.2;
  if (!_screen) {  // a change of scene removes it
    UIManager& ui = App().GetUIManager();
    const Ref<Object> made = ui.AppendToLayer(UILayerEnums::DebugLayer, NimbralStatsScreen::UIKey);
    if (!made) return;
    _screen = made->Get<NimbralStatsScreen>();
    _screen->Setup(_state, [this] { _drawnAt = 0; });
    _drawnAt = 0;
  }
  if (_drawnAt > 0 && Clock::SinceStart() - _drawnAt < interval) return;
  _drawnAt = Clock::SinceStart();
  _screen->SetHeader(HeaderOf(net));
  switch (_state.tab) {
    case NimbralStatsViewerState::Socket:
      return _screen->SetBoxes(DrawNimbralSocketTab(net));
    case NimbralStatsViewerState::WebSocket:
      return _screen->SetBoxes(DrawNimbralWebSocketTab(net));
    default:
      _screen->SetBoxes(DrawNimbralTransactionTab(_state, net));
  }
}
