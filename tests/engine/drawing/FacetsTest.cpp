#include "engine/drawing/MeshJoiner.h"
#include "engine/drawing/Renderer.h"
#include "tests/engine/drawing/Fixtures.h"

namespace {

// An octahedron with six vertices for eight facets. Red shows how far a facet points to the right, green how
// far up, and blue the stroke.
class FacetsTest : public PictureTest {
 protected:
  FacetsTest()
      : _shader("Facets", "#pragma fragment\nvoid main() { result = vec4(sign(Facing.xy), Stroke, 1); }"),
        _material(&_shader) {
    stone.SetPositions({{12, 0, 0}, {-12, 0, 0}, {0, 12, 0}, {0, -12, 0}, {0, 0, 12}, {0, 0, -12}});
    stone.SetNormals(std::vector<Vec3>(6, Vec3(0)));
    std::vector<uint32_t> triangles;
    std::vector<Facet> facets;
    for (uint32_t i = 0; i < 8; ++i) {
      const uint32_t x = i & 1, y = i >> 1 & 1, z = i >> 2;
      const bool isOdd = (x + y + z) % 2 != 0;
      for (const uint32_t corner : {x, isOdd ? 4 + z : 2 + y, isOdd ? 2 + y : 4 + z})
        triangles.push_back(corner);
      facets.push_back({Normalize(Vec3(x ? -1 : 1, y ? -1 : 1, z ? -1 : 1)), y ? 0.5f : 1});
    }
    stone.SetTriangles(triangles);
    stone.ShareFacets(facets);
  }

  template <class Kind>
  Kind& Show(const Ref<Object>& object) {
    Kind& renderer = object->Add<Kind>();
    renderer.SetSharedMaterials({&_material});
    return renderer;
  }
  static std::vector<std::string> Quarters() {
    Frames(1);
    return {At(-4, 4), At(4, 4), At(-4, -4), At(4, -4)};
  }

  Mesh stone;

 private:
  Shader _shader;
  Material _material;
};

TEST_F(FacetsTest, ShareCornersAndStayFlat) {
  EXPECT_EQ(stone.Positions().size(), 8) << "two corners more than places";
  for (size_t corner = 0; corner < 24; corner += 3) {
    const auto at = [&](size_t i) { return stone.Positions()[stone.Triangles()[corner + i]]; };
    const Vec3 front = Normalize(Cross(at(1) - at(0), at(2) - at(0)));
    EXPECT_TRUE(Near(stone.FacingAt(corner), front)) << corner / 3;
  }
}

TEST_F(FacetsTest, LookTheSameHoweverTheyAreDrawn) {
  const std::vector<std::string> expected = {"#00FFFFFF", "#FFFFFFFF", "#000080FF", "#FF0080FF"};
  Ref<Object> shown = Object::Create("Placed");
  Show<MeshRenderer>(shown).SetSharedMesh(&stone);
  EXPECT_EQ(Quarters(), expected);
  shown->SetLocalPlace(Vec3(0), Quat(1, 0, 0, 0), {-1, 1, 1});
  EXPECT_EQ(Quarters(), expected) << "mirrored";
  const Mat4 mirror = shown->LocalToWorld();
  Object::Destroy(shown);

  MeshJoiner joiner;
  joiner.Add(stone, 0, mirror);
  shown = Object::Create("Joined");
  Show<MeshRenderer>(shown).SetOwnMesh(joiner.Take());
  EXPECT_EQ(Quarters(), expected) << "joined";
  Object::Destroy(shown);

  stone.boneNames = {"Bone"};
  stone.bindPoses = {Mat4(1)};
  stone.SetWeights(std::vector<BoneWeights>(8));
  shown = Object::Create("Bent");
  Object::Create("Bone", shown.Get())->SetRotation(FromEuler({0, 180, 0}));
  Show<SkinnedRenderer>(shown).mesh = &stone;
  EXPECT_EQ(Quarters(), expected) << "turned by a bone";
}

}  // namespace
