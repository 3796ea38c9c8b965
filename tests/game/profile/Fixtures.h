#pragma once

#include "game/app/ServerTime.h"
#include "game/app/services/LocalizationManager.h"
#include "game/app/services/OptionsManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/CostManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/DailyDripStaticDataManager.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"
#include "json/Parser.h"
#include "tests/game/data/Fixtures.h"
#include "tests/game/net/Fixtures.h"
#include "tests/server/ServerProcess.h"

// A player's profile in the packed world, without an application's features.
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
  void Load(const std::string& user) { profile.Load(Json::Parser::Parse(user)); }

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
                   .checkGates = {},
                   .downloadModel = {},
                   .sayThatLocalBundlesAreOff = {},
                   .askToRetry = {}}};
};

// A player of the real server, who has just come in.
class PlayerTest : public ProfileTest {
 protected:
  explicit PlayerTest(const char* kind = "new") : server(kind, ServerProcess::Content::Whole) {
    UseServicesAt(net, server.Port());
    bool in = false;
    network.Login([&](NimbralHTTPCode, const std::string&, const Json::Value&) { in = true; });
    Until([&] { return in; });
    Do("UserController", "UserInit");
  }
  void Update(float seconds) override {
    ProfileTest::Update(seconds);
    ServerTime::Now = network.CurrentServerTimeUtc();
  }

  // The result, or what was refused as its "error".
  Json::Value Do(const char* controller, const char* action, const Json::Value& body = {}) {
    answer.reset();
    profile.SendProfileTransaction(controller, action, body, Answer(), Answer());
    return Answered();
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

  ServerProcess server;
  std::optional<Json::Value> answer;
};
