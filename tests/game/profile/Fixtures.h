#pragma once

#include "game/cellar/LocalizationManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/CostManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/DailyDripStaticDataManager.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"
#include "json/Parser.h"
#include "tests/game/data/Fixtures.h"
#include "tests/game/net/Fixtures.h"
#include "tests/server/ChangedWorld.h"
#include "tests/server/ServerProcess.h"

// A player's profile with the game's packaged data, without the features of an application.
class ProfileTest : public SessionTest {
 protected:
  ProfileTest() {
    files.AddWorld();
    ReloadData();
    options.Setup();
    texts.Setup(files.Loader(), options, false);
    loginRewards.Setup(profile, app.GetEventManager());
    escrow.Setup(profile, app.GetEventManager());
    profile.Setup();
    profile.Ready = true;
  }
  ~ProfileTest() override { ServerTime::Now = 0; }

  void ReloadData() {
    app.GetProtoDB().Load(files.Loader(), "ProtoDB", nullptr);
    progression.ReloadData(files.Loader());
    characters.Setup(files.Loader());
    costs.ReloadData(files.Loader());
    recharges.ReloadData(files.Loader());
    dailyDrip.ReloadData(files.Loader());
    loginRewards.ReloadData(files.Loader());
  }
  int32_t UnderWay() const {
    return net.TransactionEngine().InProgressCount() + net.TransactionEngine().PendingRequestCount();
  }
  void Load(const std::string& user) { profile.Load(Json::Parser::Parse(user)); }

  // What the profile has requested from the application.
  std::string said;
  std::vector<std::string> downloads;
  std::vector<int64_t> fullDrips;
  Action<> retry;

  TestFiles files;
  GlobalConfigManager config;
  ProgressionDataManager progression;
  CharacterAttributeIndex characters;
  CostManager costs;
  CurrencyRechargeManager recharges;
  DailyDripStaticDataManager dailyDrip;
  RuntimeVarsManager runtimeVars;
  OptionsManager options;
  LocalizationManager texts;
  LoginRewardManager loginRewards;
  EscrowManager escrow;
  Profile profile{{.app = app,
                   .config = config,
                   .design = {app.GetProtoDB(), progression, config},
                   .characters = characters,
                   .costs = costs,
                   .recharges = recharges,
                   .dailyDrip = dailyDrip,
                   .runtimeVars = runtimeVars,
                   .options = options,
                   .texts = texts,
                   .loginRewards = loginRewards,
                   .escrow = escrow,
                   .checkGates = [this](const Json::Value&) { said += "gates "; },
                   .downloadModel = [this](const std::string& asset,
                                           const Action<const std::string&>&) { downloads.push_back(asset); },
                   .sayThatLocalBundlesAreOff = {},
                   .askToRetry =
                       [this](const std::string& textId, const Action<>& again) {
                         said += textId + " ";
                         retry = again;
                       },
                   .announceFullDrip = [this](int64_t seconds) { fullDrips.push_back(seconds); }}};
};

// A player of the real server, who has just logged in.
class PlayerTest : public ProfileTest {
 protected:
  static constexpr int64_t day = 86400;
  static constexpr int64_t noon = 1804680000;  // 10 March 2027

  explicit PlayerTest(const char* kind = "new") : server(kind, ServerProcess::Content::Whole) { ComeIn(); }
  // Changes the game's data on both sides. It is noon.
  PlayerTest(const char* kind, const std::string& changes)
      : world(changes), server(kind, world->Path(), noon) {
    files.AddWorld(world->Path());
    ReloadData();
    ComeIn();
  }
  void ComeIn() {
    UseServicesAt(net, server.Port());
    bool in = false;
    network.Login([&](NimbralHTTPCode, const std::string&, const Json::Value&) { in = true; });
    Until([&] { return in; });
    Do("UserController", "UserInit");
  }
  // The player comes back after this many seconds.
  void Later(int64_t seconds) {
    server.RestartAt(ServerTime::Now + seconds);
    Do("UserController", "UserInit");
  }
  void Update(float seconds) override {
    ProfileTest::Update(seconds);
    ServerTime::Now = network.CurrentServerTimeUtc();
  }

  // Returns the result; if the server refuses, its "error" says why.
  Json::Value Do(const char* controller, const char* action, const Json::Value& body = {}) {
    answer.reset();
    profile.SendProfileTransaction(controller, action, body, Answer(), Answer());
    return Answered();
  }
  // Ask("UserController/RenameUser", R"("name": "Ada")")
  Json::Value Ask(const std::string& action, const std::string& members = "") {
    const size_t slash = action.find('/');
    return Do(action.substr(0, slash).c_str(), action.c_str() + slash + 1,
              Json::Parser::Parse("{" + members + "}"));
  }
  // Starts a battle with the first team, without fighting it.
  Json::Value Start(const std::string& battle) {
    const auto price = profile.GetCost(app.GetProtoDB().GetPrototype<ScriptedBattlePrototype>(battle)->Cost);
    return Do(
        "BattleController", "StartPvEBattle",
        Json::Value::Object(
            {{"scriptedBattleID", battle}, {"superteamIndex", 0}, {"Cost", Profile::CostOf(price.value())}}));
  }
  Json::Value Finish(const std::string& id) {
    return Ask("BattleController/FinishBattle",
               R"("battleInstanceID": ")" + id + R"(", "battleResults": {"conquered": true})");
  }
  void Win(const std::string& battle) {
    EXPECT_TRUE(Finish(Start(battle)["battleID"].Text())["Conquered"].AsBoolean()) << battle;
  }

  Profile::OnReply Answer() {
    return [this](const Json::Value& result) { answer = result; };
  }
  Profile::OnError Refused() {
    return [this](const std::string& error) { answer = error; };
  }
  Json::Value Answered() {
    EXPECT_TRUE(Until([this] { return answer.has_value(); }));
    return std::exchange(answer, std::nullopt).value_or(Json::Value());
  }
  int64_t Held(const char* currency) const { return profile.GetCurrency(currency); }

  std::optional<ChangedWorld> world;
  ServerProcess server;
  std::optional<Json::Value> answer;
};
