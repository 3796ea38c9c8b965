#include "game/cellar/XmlSettings.h"

#include "engine/content/FileSet.h"
#include "tests/engine/Fixtures.h"

namespace {

class XmlSettingsTest : public WorldTest {
 protected:
  static Settings Load(const std::string& text) {
    const TemporaryFolder folder;
    const std::string path = folder.Path() + "/settings.xml";
    WriteFile(path, text);
    return XmlSettings::Load(path);
  }
};

TEST_F(XmlSettingsTest, NamesAreFoundWhateverTheirCase) {
  const Settings settings =
      Load(R"(<a><value Name="A" Value="1"/><b><VALUE Name="b" Value="2">text</VALUE></b></a>)");
  EXPECT_EQ(settings.All().size(), 2u);
  EXPECT_EQ(settings.Get("B", "x").Value(), "2");
  EXPECT_EQ(settings.Get("missing", "x").Value(), "x");
}

TEST_F(XmlSettingsTest, AListHoldsAllThatFollowsIt) {
  const Settings settings =
      Load(R"(<a><values Name="l"><value Name="A" Value="1"/></values><value Name="B" Value="2"/></a>)");
  EXPECT_EQ(settings.All().size(), 1u);
  EXPECT_EQ(settings.Get<ListSetting>("L")->Items().size(), 2u);
  EXPECT_FALSE(settings.Get<Setting>("L"));
}

TEST_F(XmlSettingsTest, ADamagedOrMissingFileThrows) {
  EXPECT_THROW(Load("<a><b></a>"), std::runtime_error);
  EXPECT_THROW(XmlSettings::Load("nowhere.xml"), std::runtime_error);
}

}  // namespace
