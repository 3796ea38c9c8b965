// The program: its window, if there is one, the frame loop, and the clock.
#include <chrono>
#include <filesystem>
#include <iostream>
#include <thread>

#include "engine/base/Random.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/FramePace.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Quality.h"
#include "engine/objects/World.h"
#include "engine/services/CrashReporter.h"
#include "engine/sound/AudioOutput.h"
#include "engine/toolkit/Touch.h"
#include "engine/web/WebRequest.h"
#include "game/app/AppProxy.h"
#include "game/assets/AssetManager.h"
#include "game/bot/BotRun.h"
#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/DerivedTypes.h"

namespace {

using Wall = std::chrono::steady_clock;

// Set by the options, which "./play --help" explains.
struct Settings {
  std::string data, package, link, shot, bot, shots, tool;
  int32_t width = 1280, height = 720;
  bool headless = false;
  bool hasSize = false;
  bool untilHub = false;
};

// If the name does not exist, this throws an error that lists the valid ones.
template <class Base>
std::string Known(const std::string& what, const std::string& name) {
  if (Json::Create<Base>(name)) return name;
  std::string known;
  for (const Json::TypeInfo* type : Json::DerivedTypes(Json::TypeInfo::Of<Base>()))
    known += "\n  " + type->Name();
  throw std::invalid_argument("there is no " + what + " " + name + ". There are:" + known);
}

Settings Read(const std::vector<std::string>& arguments) {
  Settings settings;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    const auto value = [&] { return arguments.at(++i); };
    if (name == "--headless") {
      settings.headless = true;
    } else if (name == "--data") {
      settings.data = value();
    } else if (name == "--package") {
      settings.package = value();
    } else if (name == "--open") {
      settings.link = value();
    } else if (name == "--shot") {
      settings.shot = value();
    } else if (name == "--bot") {
      settings.bot = Known<ISmokeStrategy>("program of the bot", value());
    } else if (name == "--tool") {
      settings.tool = Known<DeveloperTool>("tool", value());
    } else if (name == "--halt") {
      SmokeTool::AlwaysHalts = true;
    } else if (name == "--shots") {
      settings.shots = RenderingInstrumentation::ScreenshotSaveDir = value();
    } else if (name == "--until") {
      if (value() != "hub") throw std::invalid_argument("there is nothing else to wait for than \"hub\"");
      settings.untilHub = true;
    } else if (name == "--size") {
      settings.hasSize = true;
      const bool reads = std::sscanf(value().c_str(), "%dx%d", &settings.width, &settings.height) == 2;
      if (!reads || std::min(settings.width, settings.height) < 1)
        throw std::invalid_argument("a size is written as 1280x720");
    } else {
      throw std::invalid_argument("there is no option " + name);
    }
  }
  return settings;
}

std::string DefaultDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  if (data && *data) return std::string(data) + "/ostrel";
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/ostrel";
}

void SetupDevice(const Settings& settings) {
  const std::string data = settings.data.empty() ? DefaultDataFolder() : settings.data;
  std::error_code problem;
  std::filesystem::create_directories(data + "/cache", problem);
  if (problem) throw std::runtime_error("cannot make the folder " + data + ": " + problem.message());
  Device::SetFolders(data, data + "/cache");
  Device::SetVersion("1.0.0");
  if (!settings.package.empty()) Resources::SetPackage(settings.package);
}

void SeedChance() {
  const auto ticks = std::chrono::duration_cast<std::chrono::milliseconds>(Wall::now().time_since_epoch());
  Random::SetSeed(static_cast<uint32_t>(ticks.count()));
}

// Opens nothing if the run needs no pictures.
bool OpenScreen(const Settings& settings) {
  Device::SetScreenSize({settings.width, settings.height});
  Graphics::SetSize(settings.width, settings.height);
  if (settings.headless && settings.shot.empty() && settings.shots.empty()) return true;
  const bool isFull = !settings.headless && Preferences::GetInt(Input::FullScreenPreference) == 1;
  const std::optional<std::string> icon = ReadFile(Resources::Package() + "/Resources/Textures/Icon.png");
  if (!Graphics::Open({.width = settings.width,
                       .height = settings.height,
                       .window = !settings.headless,
                       .fullScreen = isFull,
                       .fitsScreen = !settings.headless && !settings.hasSize && settings.shot.empty(),
                       .sharp = settings.headless,
                       .title = "Ostrel",
                       .icon = Image::FromPng(icon.value_or("")).value_or(Image())}))
    return false;
  Device::SetScreenSize({Graphics::Width(), Graphics::Height()});
  return true;
}

// With a window, game time follows real time. Without one, the game runs as fast as it can, except while it
// waits for a reply: otherwise the server would seem to take forever.
class FrameClock {
 public:
  explicit FrameClock(bool runsAhead) : _runsAhead(runsAhead) {}

  float Next() {
    constexpr float frame = 1 / 60.0f;
    const bool waits = WebRequest::AnyAwaited();
    if (waits && _runsAhead) WebRequest::Await(frame);
    if (!_runsAhead) RestUntilDue();
    const double now = Now();
    const auto seconds = static_cast<float>(now - std::exchange(_last, now));
    return waits || !_runsAhead ? std::min(seconds, longestFrame) : frame;
  }

  void Show() {
    if (_pace.Due() > Now()) {
      Graphics::Flush();
      Rest(_pace.Due());
    }
    const double drawn = Now();
    Graphics::Present();
    _waited = Now() - drawn;
  }

 private:
  static constexpr float longestFrame = 1 / 3.0f;  // after a longer pause, the game goes on where it was

  static double Now() { return std::chrono::duration<double>(Wall::now().time_since_epoch()).count(); }

  static void Rest(double until) {
    std::this_thread::sleep_for(std::chrono::duration<double>(until - Now()));
  }

  // The quality level sets the number of frames per second.
  void RestUntilDue() {
    Rest(_pace.NextBegin(_last, Now(), _waited, Graphics::ScreenRate(), Quality::Now().frameRate));
  }

  bool _runsAhead;
  double _last = Now(), _waited = 0;
  FramePace _pace;
};

// Whether the hub's characters and its screen are there (or the screen that a link has opened over it), and
// nothing blocks the player's taps.
bool HubIsPlayable(bool orItsLink = false) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !app->HasGottenThroughLoad() || app->GetFullscreenFadeToColor()->IsFading()) return false;
  const Ref<CharacterSpawner> people = World::FindFirst<CharacterSpawner>();
  if (!people || people->IsLoading()) return false;
  const UIManager& ui = app->GetUIManager();
  const bool isOpen = SkyholmUIController::GetActive() ||
                      (orItsLink && ui.PeekAtStackPanel(0) && !app->GetAssetManager().Downloading());
  return isOpen && !app->IsBusyConnecting() && !ui.QueueIsBusy() && SystemPopups::Open().empty();
}

void TellWhatWaits() {
  for (const SystemPopups::Popup& popup : SystemPopups::Open())
    std::cerr << "  a pop-up waits: " << popup.request.title << " - " << popup.request.body << "\n";
}

void TellWhereItStands() {
  std::cerr << "ostrel: the hub was not reached";
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) std::cerr << "; there is no application";
  if (app && app->GetActivePhase()) {
    std::cerr << "; the boot is at " << Json::ClassName(typeid(*app->GetActivePhase())) << " ("
              << app->PhaseUpdateString() << ")";
  }
  std::cerr << "\n";
  TellWhatWaits();
}

// Waits for half a second first, so that everything has faded in.
bool TakePicture(const Settings& settings) {
  for (int32_t frames = 0; frames < 28; ++frames) World::Frame(1 / 60.0f);
  OpenScreen(settings);
  for (int32_t frames = 0; frames < 2; ++frames) World::Frame(1 / 60.0f);
  return Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()).SavePng(settings.shot, false);
}

// Gives nothing while the bot is still playing.
std::optional<int> ResultOf(BotRun& bot, std::string& lastWord) {
  const std::optional<BotRun::End> end = bot.Update();
  if (!end) return std::nullopt;
  lastWord = (end->succeeded ? "" : "the bot stopped: ") + end->reason;
  if (!end->succeeded) TellWhatWaits();
  return end->succeeded ? 0 : 1;
}

int Play(const Settings& settings, std::string& lastWord) {
  Touch::Listen();
  Scene::Load("StartScene");
  // The daily gift would cover the hub until a player takes it, and without a window there is none.
  if (settings.headless && settings.bot.empty())
    SkyholmReturnPopup(SkyholmReturnPopup::LoginBonuses, nullptr);
  const bool opensLink = !settings.link.empty();
  if (opensLink) Input::AddLink(settings.link);
  FrameClock clock(settings.headless);
  std::optional<BotRun> bot;
  if (!settings.bot.empty()) bot.emplace(settings.bot);
  std::unique_ptr<DeveloperTool> tool = Json::Create<DeveloperTool>(settings.tool);
  bool toolWaits = tool != nullptr;
  Wall::time_point busy = Wall::now();  // last time without a playable hub; a link's screen then still loads
  const Wall::time_point patience = busy + std::chrono::minutes(2);
  while (!World::Quitting()) {
    World::Frame(clock.Next());
    clock.Show();
    if (Input::IsMinimized()) AppProxy::SaveAndFinish();
    Input::WaitWhileMinimized();
    if (toolWaits && HubIsPlayable()) {
      toolWaits = false;
      tool->Start(*OstrelApp::Instance());
    }
    if (const auto result = bot ? ResultOf(*bot, lastWord) : std::nullopt) return *result;
    if (!settings.untilHub) continue;
    if (!HubIsPlayable(opensLink)) {
      busy = Wall::now();
    } else if (Wall::now() - busy >= std::chrono::seconds(opensLink ? 1 : 0)) {
      return settings.shot.empty() || TakePicture(settings) ? 0 : 1;
    }
    const bool nobodyAnswers = settings.headless && !SystemPopups::Open().empty();
    if (nobodyAnswers || Wall::now() > patience) break;
  }
  if (bot) std::cerr << "ostrel: the game was closed before the bot had ended\n";
  if (!settings.untilHub) return bot ? 1 : 0;
  TellWhereItStands();
  return 1;
}

}  // namespace

int main(int count, char** arguments) {
  CrashReporter::Start();
  Settings settings;
  try {
    settings = Read({arguments + 1, arguments + count});
    SetupDevice(settings);
  } catch (const std::exception& exception) {
    std::cerr << "ostrel: " << exception.what() << "\n";
    return 2;
  }
  SeedChance();
  if (!OpenScreen(settings)) return 1;
  if (settings.headless) Graphics::Rest();  // nobody sees the frames before the picture
  if (!settings.headless) AudioOutput::Open();
  std::string lastWord;  // printed after everything that is logged at the end
  const int result = Play(settings, lastWord);
  AppProxy::SaveAndFinish();
  World::Reset();
  AudioOutput::Close();
  Graphics::Close();
  if (!lastWord.empty()) std::cerr << "ostrel: " << lastWord << "\n";
  return result;
}
