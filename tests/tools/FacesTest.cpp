#include <gtest/gtest.h>

#include "json/Parser.h"
#include "tools/pack/Figure.h"

namespace {

// A figure whose description does not mention the face.
Figure Newcomer(const std::string& name, const std::string& parts = "") {
  return CarveFigure(Json::Parser::Parse(
      R"({"name": ")" + name + R"(", "colors": {"dark": "#403040", "light": "#E0E0D0", "metal": "#B0B0B0",
          "accent": "#40A040", "skin": "#C08060", "hair": "#3366CC"}, "parts": [)" +
      parts + "]}"));
}

// The highest point with the color of the hair, in heads above the chin.
float HighestHair(const Figure& figure) {
  const Mesh& mesh = *figure.shown;
  float highest = -INFINITY;
  for (size_t i = 0; i < mesh.Positions().size(); ++i) {
    const Color32 color = mesh.Colors()[i];
    if (color.b > color.r * 2) highest = std::max(highest, mesh.Positions()[i].y);
  }
  return (highest - figure.skeleton.At(Bone::Head).y) / figure.body.HeadHeight();
}

TEST(FacesTest, SomebodyNewHasAFaceAndHairOfHisOwn) {
  std::set<std::string> heads;
  for (const std::string name : {"Ada", "Bruno", "Cleo", "Dorn", "Edda", "Falk"}) {
    const Figure figure = Newcomer(name);
    EXPECT_GT(figure.lids, 0) << name << " has no eyes";
    EXPECT_GT(HighestHair(figure), 0.95f) << name << " is bald";
    heads.insert(figure.shown->Save());
    EXPECT_EQ(figure.shown->Save(), Newcomer(name).shown->Save());
  }
  EXPECT_EQ(heads.size(), 6u) << "somebody has the head of another one";
}

TEST(FacesTest, HairEndsBelowAHatAndIsLeftOutForWhoSaysSo) {
  EXPECT_LT(HighestHair(Newcomer("Ada", R"({"part": "hair", "cut": "curled"}, "hat")")), 0.9f);
  EXPECT_LT(HighestHair(Newcomer("Ada", R"({"part": "hair", "cut": "bald"})")), 0.7f) << "but for the brows";
}

}  // namespace
