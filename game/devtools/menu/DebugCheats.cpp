// The account, and gifts from a server that was started with --debug.
#include "engine/objects/World.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/Currency.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/devtools/menu/DebugScreenController.h"
#include "game/net/client/NimbralNet.h"
#include "game/profile/Profile.h"
#include "game/system/messages/MessageManager.h"
#include "game/system/notifications/OstrelPushNotificationManager.h"

void DebugScreenController::DescribeCheats(Type<DebugScreenController>& type) {
  using Menu = DebugScreenController;
  type.Operation("OnGiveCurrency", &Menu::OnGiveCurrency);
  type.Operation("OnGiveEssence", &Menu::OnGiveEssence);
  type.Operation("OnGiveTempus", &Menu::OnGiveTempus);
  type.Operation("OnGivePveEnergy", &Menu::OnGivePveEnergy);
  type.Operation("OnGivePvpStamina", &Menu::OnGivePvpStamina);
  type.Operation("OnGivePvpEssence", &Menu::OnGivePvpEssence);
  type.Operation("OnGiveAscensionPoints", &Menu::OnGiveAscensionPoints);
  type.Operation("OnGiveTachyra", &Menu::OnGiveTachyra);
  type.Operation("OnGiveMaterials", &Menu::OnGiveMaterials);
  type.Operation("OnGiveXPItems", &Menu::OnGiveXPItems);
  type.Operation("OnGiveCharacterShards", &Menu::OnGiveCharacterShards);
  type.Operation("OnGiveMaxCharacterShards", &Menu::OnGiveMaxCharacterShards);
  type.Operation("OnUnlockCharacters", &Menu::OnUnlockCharacters);
  type.Operation("OnMaxCharacters", &Menu::OnMaxCharacters);
  type.Operation("OnMaxCharactersLevel", &Menu::OnMaxCharactersLevel);
  type.Operation("OnMaxCharactersRank", &Menu::OnMaxCharactersRank);
  type.Operation("OnMaxCharactersGear", &Menu::OnMaxCharactersGear);
  type.Operation("OnLevelUpSkills", &Menu::OnLevelUpSkills);
  type.Operation("OnMaxLevelCap", &Menu::OnMaxLevelCap);
  type.Operation("LockUserOutposts", &Menu::LockUserOutposts);
  type.Operation("UnlockUserOutposts", &Menu::UnlockUserOutposts);
  type.Operation("OnAllBattlesComplete", &Menu::OnAllBattlesComplete);
  type.Operation("OnResetUserClick", &Menu::OnResetUserClick);
  type.Operation("OnUUIDChangeSubmit", &Menu::OnUUIDChangeSubmit);
  type.Operation("OnDebugPushNotif", &Menu::OnDebugPushNotif);
  type.Operation("OnSendTestMessageClicked", &Menu::OnSendTestMessageClicked);
}

void DebugScreenController::Ask(const std::string& action, const Json::Value& body, OnReply answered) {
  Say(action + " ...");
  const auto done = [this, action, answered](const Json::Value& result) {
    Say(action + ": done");
    answered(result);
  };
  const auto refused = [this, action](const Json::Value& error) {
    const std::string reason = error.IsNull() ? "no answer" : error["error"].Text();
    Say(action + ": " + (reason.empty() ? "refused" : reason) + ". Was the server started with --debug?");
  };
  App().GetProfile().SendProfileTransaction(Profile::ServerDebugController, action, body, {this, done},
                                            {this, refused});
}

// --- the purse

void DebugScreenController::Give(const char* currency) {
  Ask(ServerGiveSpecificCurrency, Json::Value::Object({{"Currency", currency}}));
}

void DebugScreenController::OnGiveEssence() {
  Give(Currency::Matter);
}
void DebugScreenController::OnGiveTempus() {
  Give(Currency::Tempus);
}
void DebugScreenController::OnGivePveEnergy() {
  Give(Currency::Energy);
}
void DebugScreenController::OnGivePvpStamina() {
  Give(Currency::Stamina);
}
void DebugScreenController::OnGivePvpEssence() {
  Give(Currency::PvP);
}
void DebugScreenController::OnGiveAscensionPoints() {
  Give(Currency::AscensionPoints);
}
void DebugScreenController::OnGiveTachyra() {
  Give(Currency::Tachyra);
}

void DebugScreenController::OnGiveCharacterShards() {
  Ask(ServerGiveCharacterShards, Json::Value::Object({{"amount", 1100}}));
}

void DebugScreenController::OnGiveMaxCharacterShards() {
  Ask(ServerGiveCharacterShards, Json::Value::Object({{"amount", std::numeric_limits<int32_t>::max()}}));
}

// --- heroes

void DebugScreenController::UnlockCharacters(const Json::Value& characters) {
  Ask(ServerUnlockCharacters, Json::Value::Object({{"Characters", characters}}));
}

void DebugScreenController::OnUnlockCharacters() {
  const Json::Value everybody = Json::Value::Array();
  for (const std::string& id : App().GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs())
    everybody.Append(id);
  UnlockCharacters(everybody);
}

// --- the account

void DebugScreenController::OnResetUserClick() {
  App().GetProfile().ResetProfileOnServer();
}

void DebugScreenController::OnUUIDChangeSubmit() {
  Say("This device logs in as it did at first");
  App().UpdateUUID("");
}

// The server cannot send notifications here, so its reply contains one, as if the player had tapped on it.
void DebugScreenController::OnDebugPushNotif() {
  const auto arrived = [](const Json::Value& result) {
    OstrelPushNotificationManager& notifications = App().GetPushNotifManager();
    notifications.OnOpenedFromPushNotification(result["Notification"]);
    if (const auto menu = World::FindFirst<DebugScreenController>()) menu->OnCloseClick();
    notifications.HandleQueuedNotifications();
  };
  Ask(ServerDebugPushNotif, Json::Value::Object(), arrived);
}

void DebugScreenController::OnSendTestMessageClicked() {
  const std::string& self = App().GetNimbralNet().TransactionEngine().Identity().AccountId;
  const Json::Value data = Json::Value::Object({{"Name", "The debug menu"}, {"Land", "Skyholm"}});
  App().GetProfile().MessageManager().SendMessageTest(self, "OutpostConqueredMessage", data);
  Say("A message is on its way to you");
}
