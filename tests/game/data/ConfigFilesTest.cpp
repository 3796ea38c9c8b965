#include "game/data/config/AllianceConfigManager.h"
#include "game/data/config/AnimationStatesByContextManager.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionListManager.h"
#include "tests/game/data/Fixtures.h"

namespace {

using ConfigFilesTest = DataTest;

TEST_F(ConfigFilesTest, Colors) {
  ColorManager colors;
  colors.Setup(files.Loader());
  EXPECT_TRUE(problems.empty()) << "without the file there are no colors";
  files["Colors"] = "[{";
  colors.Setup(files.Loader());
  EXPECT_EQ(problems.size(), 1u);
  files["Colors"] = R"([{"Name": "HitWeak", "MainColor": {"R": 255, "G": 0, "B": 51}}, {"Name": "hitweak"},
                        {"Name": "Fade", "Gradient": true, "SubColor": {"R": 0, "G": 0, "B": 0, "A": 0}}])";
  colors.Setup(files.Loader());
  EXPECT_EQ(static_cast<Color>(colors.GetColorByName("HITWEAK")->MainColor), (Color{1, 0, 0.2f, 1}));
  EXPECT_EQ(colors.GetColorByName("fade")->SubColor.a, 0);
  EXPECT_FALSE(colors.GetColorByName("none"));
}

TEST_F(ConfigFilesTest, Chat) {
  ChatConfigManager chat;
  chat.ReloadData(files.Loader());
  EXPECT_FALSE(chat.Settings().ChatEnabled);
  EXPECT_TRUE(problems.empty()) << "no file is no reason for a pop-up";
  files["ChatConfig"] =
      R"({"ChatHubMaxLines": 0, "ChatHubLineCharacterCount": "", "Flag": {"English": "flag_en"},
                            "RoomRange": {"trade": {"from": 5, "to": 20}}})";
  chat.ReloadData(files.Loader());
  EXPECT_TRUE(chat.Settings().ChatEnabled);
  EXPECT_EQ(chat.Settings().ChatHubMaxLines, 0);
  EXPECT_EQ(chat.Settings().ChatHubLineCharacterCount, 125);
  EXPECT_EQ(chat.TryGetLocaleFlag("English"), "flag_en");
  EXPECT_EQ(chat.TryGetRoomNumberRanges("trade")->highest, 20);
  EXPECT_FALSE(chat.TryGetRoomNumberRanges("help"));
}

TEST_F(ConfigFilesTest, Alliances) {
  AllianceConfigManager alliances;
  files["AllianceConfig"] =
      R"({"allianceCreationCost": {"PvP": 25, "Matter": 7}, "allianceMaximumMembers": 12,
                                "allianceEmblem": {"defaultColor": {"R": 255, "G": 0, "B": 0}}})";
  alliances.ReloadData(files.Loader());
  EXPECT_EQ(alliances.GetAllianceCurrency(), (Currency{"PvP", 25})) << "the later in the game's list";
  EXPECT_EQ(alliances.allianceMaximumMembers, 12);
  EXPECT_EQ(alliances.allianceNameCharacterLimit, 30);
  EXPECT_EQ(alliances.defaultEmblemColor.r, 1);

  alliances.ParseFromJson(Json::Parser::Parse(R"({"allianceCreationCost": {"Acorns": 3}})"));
  EXPECT_EQ(alliances.GetAllianceCurrency(), (Currency{"PvP", 25}));
  EXPECT_EQ(problems, std::vector<std::string>{"Alliance creation currency name is invalid!!"});
}

TEST_F(ConfigFilesTest, AnimationStates) {
  AnimationStatesByContextManager states;
  files["AnimationStatesByContext"] = "";
  states.ReloadData(files.Loader());
  EXPECT_FALSE(states.IsLoaded());
  files["AnimationStatesByContext"] = R"({"Skyholm": ["Idle", "Wave"], "odd": 1})";
  states.ReloadData(files.Loader());
  EXPECT_TRUE(states.IsLoaded());
  EXPECT_EQ(states.GetStatesFor("Skyholm").size(), 2u);
  EXPECT_TRUE(states.GetStatesFor("odd").empty());
}

TEST_F(ConfigFilesTest, TheIndexAnswersFromTheFileThatIsThere) {
  CharacterAttributeIndex index;
  EXPECT_TRUE(index.GetOwnableCharacterProtoIDs().empty());
  files.AddCompiled("CharacterIndex", R"({"OwnableCharacters": ["b", "a"], "ShardIDToProtoID": {"s": "a"},
                                          "CurrencyProtoIDByType": {"Energy": "proto_energy"}})");
  index.Setup(files.Loader());
  EXPECT_TRUE(index.IsLoaded());
  EXPECT_EQ(index.GetOwnableCharacterProtoIDs(), (std::vector<std::string>{"b", "a"}));
  EXPECT_EQ(index.GetCharacterProtoIDByShardID("s"), "a");
  EXPECT_EQ(index.GetCurrencyProtoIDByType("Energy"), "proto_energy");
  EXPECT_EQ(index.GetCurrencyProtoIDByType("Custom"), "Custom");

  files["CharacterIndex"].back() ^= 1;
  index.Setup(files.Loader());
  EXPECT_EQ(problems.size(), 1u);
  EXPECT_EQ(index.GetCharacterProtoIDByShardID("s"), "a") << "a damaged file changes nothing";
}

TEST_F(ConfigFilesTest, ProgressionListsStepThroughTheirLimitsInOrder) {
  const ProgressionData list{{{10, "first"}, {20, "second"}, {15, "never"}}, "default"};
  const std::pair<float, const char*> cases[] = {
      {5, "first"}, {10, "second"}, {19.5f, "second"}, {20, "default"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(list.GetValue(number), text);

  const ProgressionListManager lists(
      Json::Parser::Parse(R"({"a": {"Progression": [{"Limit": 2.5, "Value": "low"}], "Default": 7}})"));
  EXPECT_EQ(lists.GetProgressionValue("a", 1), "low");
  EXPECT_EQ(lists.GetProgressionValue("b", 1), "");
  EXPECT_EQ(lists.DumpToString(),
            "Dump of Tables: \nProgression Name: a\nProgression Data: Progression List: \n"
            "Entry 0:\nLimit: 2.5 Value: low\nDefault: \n\n");
}

}  // namespace
