#include "game/app/phases/PhasePreloadManagerLoad.h"
#include "tests/game/profile/Fixtures.h"

namespace {

class PurseTest : public ProfileTest {
 protected:
  PurseTest() {
    files["HeroLevelCost"] = R"({"PlayerLevel": [[10, 60, 100, 10, 20, 0, 100]], "HeroLevel": []})";
    files["CurrencyRecharge"] =
        R"({"Energy": {"rechargeAmount": 1, "rechargeTick": 300, "rechargeLimit": 60}})";
    files["Costs"] = R"({"taxed": {"Matter": 10, "Tax": {"Matter": 5}}, "ticket": {"Tachyra": 5},
                         "stone": {"currencyId": "Stone", "currencyValue": 3, "protoCurrencyId": "p"}})";
    ReloadData();
    ServerTime::Now = 1'700'000'000;
  }
  void Purse(int64_t energy, int64_t secondsAgo, const std::string& others = "") {
    Load(R"({"ProfileData": {"Level": 1, "Currencies": {"Energy": )" + std::to_string(energy) + others +
         R"(}, "CurrenciesLastUpdate": {"Energy": )" + std::to_string(ServerTime::Now - secondsAgo) + "}}}");
  }
  int64_t Energy() const { return profile.GetCurrency(Currency::Energy); }
};

struct View : Tracked, IProfileDataView {
  explicit View(std::string currency) : type(std::move(currency)) {}
  const std::string& GetCurrencyType() const override { return type; }
  void UpdateView(int64_t value, int64_t max) override {
    said += std::to_string(value) + "/" + std::to_string(max) + " ";
  }
  std::string type, said;
};

TEST_F(PurseTest, RefillsUpToItsCap) {
  const struct {
    int64_t stored, elapsed, now;
  } cases[] = {{10, -700, 10},  {10, 0, 10},       {10, 900, 13}, {10, 14999, 59},
               {10, 15000, 60}, {10, 1 << 30, 60}, {70, 900, 70}};
  for (const auto& one : cases) {
    Purse(one.stored, one.elapsed);
    EXPECT_EQ(Energy(), one.now) << one.elapsed;
  }
  Purse(10, 301);
  EXPECT_EQ(profile.GetCurrencyRechargeSeconds(Currency::Energy), 299);
  Purse(10, 600);
  EXPECT_EQ(profile.GetCurrencyRechargeSeconds(Currency::Energy), 300);
}

TEST_F(PurseTest, SpendingNeitherMakesNorLosesAnything) {
  Purse(10, 1000);
  int64_t wouldBe = 0;
  EXPECT_FALSE(profile.TryDeductCurrency("Energy", 14, false, &wouldBe));
  EXPECT_EQ(wouldBe, -1);
  EXPECT_TRUE(profile.TryDeductCurrency("Energy", 6));
  EXPECT_EQ(Energy(), 7) << "what had refilled is not counted twice";
  ServerTime::Now += 200;
  EXPECT_EQ(Energy(), 8) << "and the 100 seconds towards the next one are kept";
  EXPECT_TRUE(profile.TryDeductCurrency("Energy", 20, true));
  EXPECT_EQ(Energy(), 0);
  EXPECT_FALSE(profile.TryAddCurrency("Energy", 101));
  EXPECT_TRUE(profile.TryAddCurrency("Energy", 101, true));
  EXPECT_EQ(Energy(), 100);

  constexpr int64_t many = 5'000'000'000;
  EXPECT_TRUE(profile.TryAddCurrency("Matter", many));
  EXPECT_EQ(profile.GetCurrency("Matter"), many);
  EXPECT_FALSE(profile.TryAddCurrency("Matter", std::numeric_limits<int64_t>::max()));
  EXPECT_FALSE(profile.TryAddCurrency("Matter", std::numeric_limits<int64_t>::min()));
  EXPECT_EQ(profile.GetCurrency("Matter"), many);
}

TEST_F(PurseTest, CostsAreWorkedOutForThisPlayer) {
  Purse(0, 0, R"(, "Matter": 400, "Tachyra": 5)");
  EXPECT_EQ(profile.GetCost("taxed"), (std::vector<Currency>{{"Matter", 30}}));
  EXPECT_EQ(profile.GetCost("ticket"), (std::vector<Currency>{{"Tachyra", 5}, {"Tachyra", 5}}));
  EXPECT_TRUE(profile.CanAfford(profile.GetCost("ticket").value()));
  EXPECT_EQ(profile.GetCost("stone"), (std::vector<Currency>{{"Stone", 3}}));
  EXPECT_FALSE(profile.CanAfford(profile.GetCost("stone").value()));
  EXPECT_EQ(profile.GetCost("nothing"), std::nullopt);
  EXPECT_EQ(CostManager::GetCurrencyProtoFromCurrency("Stone"), "p");
  EXPECT_EQ(CostManager::GetCurrencyFromCurrencyProto("proto_currency_auto_resolve"), "Tachyra");
  EXPECT_EQ((*costs.GetCost("taxed"))["Stone"], -1);
  EXPECT_EQ((*costs.GetCost("taxed"))["Pebble"], 0);
  EXPECT_EQ(CostManager::Cost(Json::Parser::Parse(R"({"Stamina": 7, "Energy": 7})")).GetMax(),
            (Currency{"Stamina", 7}));
}

TEST_F(PurseTest, DisplaysHearOfEveryChangeOnce) {
  View energy("Energy"), matter("Matter"), late("Late");
  for (View* view : {&energy, &energy, &matter, &late}) profile.ProfileDataController().AddView(*view);
  Purse(50, 0);
  profile.ProfileDataController().UpdateData();
  const auto tick = [&] {
    app.Update();
    World::Frame(1.1f);
    app.Update();
    return std::exchange(energy.said, "");
  };
  EXPECT_EQ(tick(), "");
  ServerTime::Now += 300;
  EXPECT_EQ(tick(), "51/60 ");
  EXPECT_EQ(tick(), "");

  // The game shows it as spent before the server confirms it.
  profile.ProfileDataController().PauseAndManuallyDecreaseCurrency({{"Energy", 10}});
  EXPECT_EQ(tick(), "41/60 ");
  Purse(41, 0);
  profile.ProfileDataController().UnpauseAndTickCurrencyUpdate();
  EXPECT_EQ(tick(), "");
  Purse(42, 0);
  EXPECT_EQ(tick(), "42/60 ");

  // A cost can introduce a currency that was not known when the profile was loaded.
  Purse(42, 0, R"(, "Late": 9)");
  const CostManager::Cost cost(Json::Parser::Parse(R"({"currencyId": "Late", "currencyValue": 1})"));
  tick();
  EXPECT_EQ(std::exchange(late.said, ""), "9/" + std::to_string(Currency::NO_CAP_VALUE) + " ");
  EXPECT_EQ(matter.said, "");
}

// If a level had a limit above the currency's hard cap, refilling would stop, but only on the client.
TEST_F(ProfileTest, EnergiesRefillAtEveryLevelOfTheWorld) {
  for (int32_t level = 1; level <= progression.HeroLevelCostData().PlayerMaxLevel(); ++level) {
    profile.ProfileData().Level = level;
    for (const char* energy : {Currency::Energy, Currency::Stamina})
      EXPECT_GT(profile.GetCurrencySoftMax(energy), 0) << energy << level;
  }
}

class LoadTest : public ProfileTest, public IEventListener {
 protected:
  LoadTest() { app.GetEventManager().AddListener(this, Profile::CurrencyChangedEventName); }
  bool HandleEvent(const IEvent&) override {
    ++changes;
    return false;
  }
  int Changes() {
    app.Update();
    return std::exchange(changes, 0);
  }
  int changes = 0;
};

TEST_F(LoadTest, WhatIsNotMentionedStays) {
  Load(R"({"id": "me", "levelUp": true, "ProfileData": {"Currencies": {"Matter": 5, "Tempus": 7}},
           "CharacterData": {"OwnedCharacters": [{"ID": "c1", "ProtoID": "nobody"}, {"ID": "c2"}]},
           "InventoryData": {"Shards": {"s": 3}, "GearMaterials": [{"ID": "m", "RK": 2, "NUM": 10}]}})");
  Changes();
  Load(
      R"({"levelUp": "false", "ProfileData": {"Currencies": {"Matter": 2, "Tempus": 10, "VictoryPoints": 4}}})");
  EXPECT_EQ(Changes(), 0) << "the sum is the same";
  EXPECT_EQ(profile.GetID(), "me");
  EXPECT_TRUE(profile.LevelUp);
  EXPECT_EQ(profile.ProfileData().GetCurrencyRaw("VictoryPoints"), 0);
  EXPECT_EQ(profile.InventoryManager().ShardInventoryData.GetItemStackCount("s"), 3);
  EXPECT_EQ(profile.InventoryManager().GearMaterials.GetItemCountForRank("m", 1), 0);
  EXPECT_EQ(profile.CharacterManager().OwnedCharacters().size(), 2u);
  Load(R"({"ProfileData": {"Currencies": {"Matter": 3}}, "CharacterData": {}})");
  EXPECT_EQ(Changes(), 1);
  EXPECT_EQ(profile.GetCurrency("Tempus"), 10);
  EXPECT_TRUE(profile.CharacterManager().OwnedCharacters().empty());
  Load(R"({"id": "another", "ProfileData": {"Level": 2}})");
  EXPECT_FALSE(profile.LevelUp) << "he has none to celebrate";
  Load(R"({"ProfileData": {"Level": 3}})");
  EXPECT_TRUE(profile.LevelUp) << "the server may have said it to a game that has ended since";
}

TEST_F(LoadTest, BundlesOfThePackageServeUntilAllHaveBeenFetched) {
  Load(R"({"AllowLocalBundles": false})");
  EXPECT_FALSE(profile.AllowLocalBundles());
  Load(R"({"AllowLocalBundles": true})");
  Load("{}");
  EXPECT_TRUE(profile.AllowLocalBundles());
  Preferences::SetInt(PhasePreloadManagerLoad::PreloadPhaseOptionsKey, -1);
  Load(R"({"AllowLocalBundles": true})");
  EXPECT_FALSE(profile.AllowLocalBundles());
}

// --- with the real server

TEST_F(PlayerTest, ComesInAndHearsOfRefusals) {
  EXPECT_EQ(profile.ProfileData().Level, 1);
  EXPECT_FALSE(profile.CharacterManager().OwnedCharacters().empty());
  const int64_t energy = Held("Energy");
  EXPECT_GT(energy, 0);

  // The callback already sees the changes from the same reply.
  std::string name;
  profile.SendProfileTransaction(
      "UserController", "RenameUser", Json::Value::Object({{"name", "Ada"}}),
      [&](const Json::Value&) { name = profile.ProfileData().Name; }, WhenRefused::Note());
  EXPECT_TRUE(Until([&] { return !name.empty(); }));
  EXPECT_EQ(name, "Ada");

  profile.SendProfileTransaction("UserController", "RenameUser", Json::Value::Object({{"name", " "}}), {},
                                 Answer());
  EXPECT_EQ(Answered()["error"].Text(), "A name needs a letter at least");
  said.clear();
  profile.SendProfileTransaction("UserController", "RenameUser", Json::Value::Object({{"name", " "}}), {},
                                 WhenRefused::Say([] {}));
  EXPECT_TRUE(Until([&] { return said.find("request_refused") != said.npos; })) << said;
  EXPECT_EQ(profile.ProfileData().Name, "Ada");

  EXPECT_TRUE(profile.ProfileData().TryMarkAsSeen("door", Answer()));
  EXPECT_FALSE(profile.ProfileData().TryMarkAsSeen("door"));
  Answered();
  Do("UserController", "UserInit");
  EXPECT_TRUE(profile.ProfileData().HasSeen("door")) << "the server knows it too";
}

}  // namespace
