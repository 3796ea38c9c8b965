#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"
#include "tools/check/DataSource.h"

namespace {

JSON_ENUM(Season, Spring, Winter = 4);

// A package with one text and a few records.
class DataSourceTest : public testing::Test {
 protected:
  DataSourceTest() {
    for (const char* made : {"/content", "/Data/data"})
      std::filesystem::create_directories(folder.Path() + made);
    WriteFile(folder.Path() + "/Data/origins.json", R"({"Fairs/a": "data/a.json"})");
    WriteFile(folder.Path() + "/Data/data/Text_English.json", R"({"hello": "Hello"})");
    WriteFile(folder.Path() + "/Data/data/Fairs.json", "{}");
    WriteFile(folder.Path() + "/Data/data/ProtoDB.json", R"({"Map": {"m": {}}, "Mapset": {"s": {}}})");
    content.emplace(folder.Path() + "/content", folder.Path(), std::vector<std::string>());
    content->Open("Fairs");
  }

  // Returns the complaints about an element, without the name of the file.
  std::string Complaints(const ValidateElement& rule, const std::string& element) {
    testing::internal::CaptureStderr();
    rule.Validate(*content, Json::Parser::Parse(element));
    std::string said = testing::internal::GetCapturedStderr();
    const std::string file = "content/data/Fairs.json: ";
    for (size_t at; (at = said.find(file)) != said.npos;) said.erase(at, file.size());
    return said;
  }

  const TemporaryFolder folder;
  std::optional<ContentReading> content;
};

TEST_F(DataSourceTest, APathLeadsToEveryValueThatItMeans) {
  const Json::Value root = Json::Parser::Parse(R"({
      "Nodes": {"Node": {"Type": 0}, "Node1": {"Type": 1}, "Nod": {"Type": 2}, "Node2": {"Type": 3}},
      "Maps": [{"Name": "a"}, {"Name": "b", "No*de": 4}], "Pages": [[{"T": 5}, {"T": 6}], 7, [{"T": 8}]]})");
  const auto select = [&](std::string_view path) {
    std::string values;
    content->Select(root, path,
                    [&](const Json::Value& value) { values += Json::Writer::Write(value) + " "; });
    return values;
  };
  EXPECT_EQ(select("Nodes/Node*/Type"), "0 1 3 ");
  EXPECT_EQ(select("Nodes/*/Type"), "0 1 2 3 ");
  EXPECT_EQ(select("Maps=>Name"), "\"a\" \"b\" ");
  EXPECT_EQ(select("Maps=>No*de"), "null 4 ");
  EXPECT_EQ(select("Pages=>=>T"), "5 6 8 ");
  EXPECT_EQ(select("Nix=>Name"), "");
  EXPECT_EQ(select("Maps/Name"), "null ");
  EXPECT_EQ(select("Nodes/Nod/Type"), "2 ");
  EXPECT_THROW(select("Nodes/"), std::invalid_argument);
}

TEST_F(DataSourceTest, ARuleTellsOfEveryValueThatFailsWithItsPlace) {
  const ValidateElement boolean = ValidateBoolean("A");
  EXPECT_EQ(Complaints(boolean, R"({"A": true})"), "");
  EXPECT_EQ(Complaints(boolean, R"({"A": "true"})"), "A: Invalid boolean value \"true\" at path \"A\"\n");
  EXPECT_EQ(Complaints(boolean, R"({"A": 0})"), "A: Invalid boolean value \"0\" at path \"A\"\n");
  EXPECT_EQ(Complaints(boolean, "{}"), "A: Null Value at \"A\"\n");
  EXPECT_EQ(Complaints(ValidateBoolean("A", Nullable), "{}"), "");

  const ValidateElement season = ValidateEnum(EnumTableOf(Season()), "=>S");
  EXPECT_EQ(Complaints(season, R"([{"S": "Winter"}, {"S": 4}])"), "");
  EXPECT_EQ(Complaints(season, R"([{"S": "winter"}, {"S": 3}, {"S": "Spring, Winter"}])"),
            "0/S: Invalid enumeration value \"winter\" of type \"Season\"\n"
            "1/S: Invalid enumeration value \"3\" of type \"Season\"\n"
            "2/S: Invalid enumeration value \"Spring, Winter\" of type \"Season\"\n");

  EXPECT_EQ(Complaints(ValidateStringArrayElement({"Left", "Right"}, "A"), R"({"A": "Up"})"),
            "A: Invalid string array value \"Up\" at path \"A\" of array [Left,Right]\n");
  EXPECT_EQ(Complaints(ValidateLocStringElement("A=>"), R"({"A": ["hello", "bye"]})"),
            "A/1: there is no text \"bye\"\n");
  EXPECT_EQ(Complaints(ValidateLocStringElement("A"), R"({"A": 5})"), "A: there is no text \"5\"\n");
  EXPECT_EQ(Complaints(ValidateDataSourceReference("Mapset or Map", "A"), R"({"A": ["m", "s", "x"]})"),
            "A/2: there is no Mapset or Map \"x\"\n");
}

TEST_F(DataSourceTest, TheReportCountsTheProblemsAndTheSoundElements) {
  testing::internal::CaptureStderr();
  content->Each(Json::Parser::Parse(R"({"a": {}, "b": {"A": false}, "c": {"A": 1}, "d": {}})"),
                [&](const Json::Value& fair) {
                  for (int32_t pass = 0; pass < 2; ++pass) {
                    content->Validate("Fair", [&] {
                      if (pass == 0) ValidateBoolean("A").Validate(*content, fair);
                      if (content->Key() == "b") throw std::runtime_error("it rains");
                    });
                  }
                });
  testing::internal::GetCapturedStderr();
  EXPECT_EQ(
      content->Report().Text(),
      "2 NullValue validation errors\n2 Uncategorized validation errors\n"
      "1 InvalidBoolean validation errors\n\n\nPrototype Summary:\n0/4 valid Fair\n\n\n"
      "NullValue Errors\n=================================================================\n"
      "content/data/a.json: a/A: Null Value at \"A\"\ncontent/data/Fairs.json: d/A: Null Value at \"A\"\n\n"
      "Uncategorized Errors\n=================================================================\n"
      "content/data/Fairs.json: b: it rains\ncontent/data/Fairs.json: b: it rains\n\n"
      "InvalidBoolean Errors\n=================================================================\n"
      "content/data/Fairs.json: c/A: Invalid boolean value \"1\" at path \"A\"\n\n");
}

}  // namespace
