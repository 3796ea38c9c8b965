// What the application and the server exchange outside of any feature: the identity of this device, whether
// this build may still play, and the data that comes with the login.
#include "engine/device/Device.h"
#include "engine/device/Keychain.h"
#include "engine/objects/World.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/ManagerOrder.h"
#include "game/common/Managers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/missions/MissionManager.h"
#include "game/net/client/InfoService.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/system/messages/ServerMessageManager.h"
#include "game/system/services/KTPlayManager.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Writer.h"

namespace {

// Keys in the keychain. They begin with the application's name.
const std::string initialUUIDKey = "Ostrel_Initial.UUID";
const std::string currentUUIDKey = "Ostrel_Current.UUID";

constexpr size_t lettersOfMaskedUUID = 8;

// The notice appears once per process, even after a restart.
bool shownSoftgateOnceThisSession = false;

}  // namespace

void OstrelApp::SetupDeviceIdentity() {
  std::string initial = Keychain::Get(initialUUIDKey);
  if (initial.empty()) {
    initial = Device::Identifier();
    Keychain::Set(initialUUIDKey, initial);
    Keychain::Set(currentUUIDKey, initial);
  }
  if (Keychain::Get(currentUUIDKey).empty())
    Keychain::Set(currentUUIDKey, initial);  // the first start was interrupted
  NimbralIdentity& identity = GetNimbralNet().TransactionEngine().Identity();
  identity.InitialUUID = initial;
  identity.UUID = Keychain::Get(currentUUIDKey);
}

void OstrelApp::UpdateUUID(const std::string& uuid) {
  if (uuid == GetNimbralNet().TransactionEngine().Identity().UUID) return;
  Keychain::Set(currentUUIDKey, Keychain::Get(initialUUIDKey));
  Relaunch();
}

std::string OstrelApp::GetMaskedUUID() const {
  return GetNimbralNet().TransactionEngine().Identity().UUID.substr(0, lettersOfMaskedUUID) + "-****";
}

void OstrelApp::SetupGlobalConfig(const Json::Value& config) {
  GetGlobalConfig().ParseFromJson(config);
}

bool OstrelApp::GateCheck(const Json::Value& result) {
  const std::string hardGate = result["HardGate"].Text();
  const std::string softGate = result["SoftGate"].Text();
  if (result["ServerDown"].AsBoolean()) {
    EnterStalledFlow();
    SystemPopups::Queue({.title = T("gate_server_down_title"),
                         .body = T("gate_server_down_description"),
                         .okButton = T("gate_button_quit"),
                         .onClosed = &World::Quit,
                         .xButton = false,
                         .importance = PopupImportance::Important});
    return false;
  }
  if (!hardGate.empty()) {
    EnterStalledFlow();
    const Action<> openStore([hardGate] {
      Device::OpenUrl(hardGate);
      World::Quit();
    });
    SystemPopups::Queue({.title = T("gate_hardgate_title"),
                         .body = T("gate_hardgate_description"),
                         .okButton = T("gate_button_store"),
                         .onClosed = openStore,
                         .xButton = false,
                         .importance = PopupImportance::Important});
    return false;
  }
  if (!softGate.empty() && !std::exchange(shownSoftgateOnceThisSession, true)) {
    SystemPopups::Queue({.title = T("gate_softgate_title"),
                         .body = T("gate_softgate_descritption"),
                         .okButton = T("gate_button_store"),
                         .cancelButton = T("gate_button_dismiss"),
                         .onOk = [softGate] { Device::OpenUrl(softGate); }});
  }
  return true;
}

void OstrelApp::HandleUserInit(const Json::Value& result) {
  const Json::Value config = result["globalConfigs"];
  if (!config.IsEmpty()) {
    LoggingManager::Log("Updated configs from server:");
    LoggingManager::Log(Json::Writer::Write(config));
    SetupGlobalConfig(config);
  }
  GetServerMessageManager().HandleMessages(result["ServerMessages"]);
  if (!result["userData"].IsEmpty()) GetSurvivalModeManager().PopulateData(result);
  const Json::Value runtimeVars = result["RuntimeConfig"];
  if (!runtimeVars.IsEmpty()) {
    GetRuntimeVarsManager().LoadData(runtimeVars);
    if (GetProfile().IsLoaded() && !GetProfile().IsGDPRAccont())
      GetProfile().MissionManager().ClearGDPRMission();
  }
  if (GetNetworkManager().Social().IsSocialPlatformAuthenticated())
    TrackingManager::Current().TrackSocialAuth();
  GetKTPlayManager().Login(GetNimbralNet().TransactionEngine().Identity().AccountId,
                           GetProfile().ProfileData().Name);
}

// The player may have signed in to the games platform while the game was in the background.
void OstrelApp::ResendUserInit(bool signedIn) {
  LoggingManager::Log(std::string("- Social Platform Auth ") + (signedIn ? "True" : "False") + " -");
  if (!GetProfile().IsLoaded()) return;
  const Json::Value body =
      Json::Value::Object({{"profileName", GetNetworkManager().Social().SocialPlatformUsername()}});
  GetProfile().SendProfileTransaction("UserController", "UserInit", body, {this, &OstrelApp::HandleUserInit},
                                      WhenRefused::Note());
}

void OstrelApp::SetupServerEnvironment() {
  if (InfoService::gameServerEnvName.empty()) {
    return LoggingManager::LogError("InfoService gameServerEnvName has not been set. Setup can not continue");
  }
  GetNimbralNet().SetupServerEnvironment(InfoService::gameServerEnvName);
  GetGlobalConfig().SetEnvKey(_config);
  _managers->Run(Managers::Step::SetUp, ManagerOrder::withEnvironment);
}
