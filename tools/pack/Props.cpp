#include <filesystem>

#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Sculpture.h"

// Each content/props/<name>.json becomes a mesh, such as a house, a tree or a stone, in the same carved style
// as the figures. A scene places it with {"use": "Props/<name>"}.
//
//   {"colors": {"rust": "#8A4F38"}, "material": "Materials/Solid", "shapes": [
//     {"box": [1, 0.5, 1], "at": [0, 0.5, 0], "turn": [0, 45, 0], "scale": 2, "color": "stone"},
//     {"block": [1, 0.5, 1], "top": 0.9}, {"ball": [1, 1, 1]}, {"hoop": 1, "half": 0.1},
//     {"tube": [[0, 0, 0], [0, 1, 0]], "halves": [0.2, 0.1]},
//     {"loft": [[0, 1, 1], [2, 0.8, 0.8, "brass"]], "sides": 12, "square": 0.2, "stripes": "ivory"},
//     {"leaf": [[0, 1], [-0.3, 0], [0.3, 0]], "thick": 0.05},
//     {"prism": [[0, 1], [-1, 0], [1, 0]], "thick": 2},
//     {"prop": "lantern"}, {"group": [...]}]}
//
// Sizes are half sizes. Colors are the prop's own, or from "palette.json"; from a list of colors, each copy
// takes the next. A shape may have "glow" and "metal" (0 to 1), be "rough", be darker at its "foot", and have
// "even" paint on all planes; an "open" loft has no ends. It is repeated
//   "around": 8, "radius": 4, "arc": 180      in a circle, or a part of it around the z axis
//   "times": 5, "along": [1, 0, 0]            in a row
//   "each": [[x, y, z, turn, scale], ...]     at these places; the last two numbers may be left out
// and with "mirror" it is on the left side, too. With "stray": 0.5, each copy is moved up to this far, turned
// at random, and a little larger or smaller. Shapes that are only seen from afar need fewer sides, such as
// "fine": 0.5. If a prop is only seen, and lit for shadows, from places between some points, name them, as in
// "seenFrom": [[-9, 0, -9], [9, 0, -9], [0, 9, -9]], and its back is left out.
namespace {

const std::string palette = "props/palette.json";
constexpr int32_t mostCopies = 1000, deepestNesting = 16;

Vec3 Numbers(const Json::Value& list, Vec3 usual) {
  if (list.IsNull()) return usual;
  if (!list.IsArray() || list.Size() != 3) throw std::runtime_error("three numbers are expected");
  return {list[0].AsFloat(), list[1].AsFloat(), list[2].AsFloat()};
}

float Number(const Json::Value& shape, const char* name, float usual) {
  return shape.Has(name) ? shape[name].AsFloat() : usual;
}

std::vector<Vec2> Outline(const Json::Value& points) {
  std::vector<Vec2> outline;
  for (const Json::Value point : points.Elements())
    outline.emplace_back(point[0].AsFloat(), point[1].AsFloat());
  if (outline.size() < 3) throw std::runtime_error("an outline needs three points");
  return outline;
}

Mat4 Placed(Vec3 at, Vec3 turn = Vec3(0), Vec3 scale = Vec3(1)) {
  Mat4 place = glm::mat4_cast(FromEuler(turn));
  for (int axis = 0; axis < 3; ++axis) place[axis] *= scale[axis];
  place[3] = Vec4(at, 1);
  return place;
}

// The places of a shape's copies, relative to its own place.
std::vector<Mat4> CopiesOf(const Json::Value& shape) {
  std::vector<Mat4> copies;
  const int32_t count = shape.Has("around")  ? shape["around"].AsInt()
                        : shape.Has("times") ? shape["times"].AsInt()
                                             : 1;
  if (count < 1 || count > mostCopies) throw std::runtime_error("\"around\" and \"times\" must be 1 to 1000");
  for (const Json::Value each : shape["each"].Elements()) {
    copies.push_back(Placed({each[0].AsFloat(), each[1].AsFloat(), each[2].AsFloat()},
                            {0, each.Size() > 3 ? each[3].AsFloat() : 0, 0},
                            Vec3(each.Size() > 4 ? each[4].AsFloat() : 1)));
  }
  if (!copies.empty()) return copies;
  for (int32_t i = 0; i < count; ++i) {
    const auto copy = static_cast<float>(i), all = static_cast<float>(count);
    const float angle =
        shape.Has("arc") ? shape["arc"].AsFloat() * ((copy + 0.5f) / all - 0.5f) : 360 * copy / all;
    copies.push_back(shape.Has("around")
                         ? Placed(Vec3(0), {0, angle, 0}) * Placed({0, 0, shape["radius"].AsFloat()})
                         : Placed(Numbers(shape["along"], Vec3(0)) * copy));
  }
  return copies;
}

std::string FileOf(const Json::Value& shape) {
  return "props/" + shape["prop"].Text() + ".json";
}

class PropCarver {
 public:
  explicit PropCarver(const Packing& packing, Json::Value sharedColors)
      : _packing(packing), _sharedColors(std::move(sharedColors)) {}

  std::unique_ptr<Mesh> Carve(const Json::Value& description) {
    _clay.shade = Number(description, "shade", 0);
    for (const Json::Value eye : description["seenFrom"].Elements())
      _clay.eyes.push_back(Numbers(eye, Vec3(0)));
    AddProp({description, Mat4(1), 0});
    _clay.LeaveOutHidden();
    std::unique_ptr<Mesh> mesh = _clay.Finish({"Prop"}, {Vec3(0)});
    mesh->SetWeights({});
    mesh->boneNames.clear();
    mesh->bindPoses.clear();
    mesh->boneBounds.clear();
    return mesh;
  }

 private:
  // The things that a shape is part of.
  struct Within {
    Json::Value prop;
    Mat4 place;
    int32_t depth;
    float fine = 1;
  };

  void AddProp(const Within& within) { AddAll(within.prop["shapes"], "shapes", within); }

  void AddAll(const Json::Value& shapes, const std::string& path, const Within& within) {
    if (within.depth > deepestNesting) throw std::runtime_error("a prop is part of itself");
    for (int32_t i = 0; i < shapes.Size(); ++i) {
      const std::string here = path + "[" + std::to_string(i) + "]";
      try {
        AddCopies(shapes[i], here, within);
      } catch (const std::exception& problem) {
        const std::string text = problem.what();
        throw std::runtime_error(text.starts_with(here) ? text : here + ": " + text);
      }
    }
  }

  void AddCopies(const Json::Value& shape, const std::string& path, const Within& within) {
    const Vec3 scale =
        shape["scale"].IsArray() ? Numbers(shape["scale"], Vec3(1)) : Vec3(Number(shape, "scale", 1));
    const Mat4 own = Placed(Numbers(shape["at"], Vec3(0)), Numbers(shape["turn"], Vec3(0)), scale);
    std::vector<Mat4> sides = {within.place * own};
    if (shape["mirror"].AsBoolean())
      sides.push_back(within.place * Placed(Vec3(0), Vec3(0), {-1, 1, 1}) * own);
    for (const Mat4& side : sides) {
      for (const Mat4& copy : CopiesOf(shape)) {
        const Within inner{within.prop, side * copy * Strayed(shape["stray"].AsFloat()), within.depth + 1,
                           within.fine * Number(shape, "fine", 1)};
        if (shape.Has("group")) {
          AddAll(shape["group"], path + ".group", inner);
        } else if (shape.Has("prop")) {
          AddProp({_packing.Parse(FileOf(shape)), inner.place, inner.depth, inner.fine});
        } else {
          Add(shape, inner);
        }
      }
    }
  }

  int32_t Roll(int32_t sides) {
    _chance = _chance * 1664525 + 1013904223;
    return static_cast<int32_t>(_chance >> 16) % sides;
  }

  Mat4 Strayed(float far) {
    if (far == 0) return Mat4(1);
    Vec4 by;  // each from -1 to 1
    for (int i = 0; i < 4; ++i) by[i] = static_cast<float>(Roll(201) - 100) / 100;
    return Placed({by.x * far, 0, by.z * far}, {0, by.y * 180, 0}, Vec3(1 + by.w * 0.2f));
  }

  Paint PaintOf(const Json::Value& shape, const Json::Value& name, const Json::Value& prop) {
    if (name.IsArray() && !name.IsEmpty()) return PaintOf(shape, name[Roll(name.Size())], prop);
    const Json::Value colors = prop["colors"].Has(name.View()) ? prop["colors"] : _sharedColors;
    const std::optional<Color> color =
        Color::Parse(colors.Has(name.View()) ? colors[name.View()].View() : name.View());
    if (!color) throw std::runtime_error("there is no color \"" + name.Text() + "\"");
    return {*color, shape["glow"].AsFloat(), shape["metal"].AsFloat()};
  }

  void Add(const Json::Value& shape, const Within& within) {
    const Paint paint = PaintOf(shape, shape["color"], within.prop);
    const float wanted = Number(shape, "sides", 8);
    if (wanted < 3 || wanted > 256) throw std::runtime_error("\"sides\" must be 3 to 256");
    const int32_t sides = std::max(RoundToInt(wanted * within.fine), 3);
    _clay.softness = Number(within.prop, "softness", 0);
    _clay.manner = {within.place, shape["rough"].AsFloat(), shape["foot"].AsFloat()};
    if (shape["even"].AsBoolean()) _clay.manner.strokes = 0;
    _clay.manner.isOpen = shape["open"].AsBoolean();
    if (shape.Has("stripes")) _clay.manner.stripes = PaintOf(shape, shape["stripes"], within.prop);

    const Quat upright(1, 0, 0, 0);
    if (shape.Has("box")) {
      AddBox(Numbers(shape["box"], Vec3(1)), paint);
    } else if (shape.Has("block")) {
      _clay.Block(Vec3(0), Numbers(shape["block"], Vec3(1)), paint, {}, upright, Number(shape, "top", 1));
    } else if (shape.Has("ball")) {
      _clay.Ball(Vec3(0), Numbers(shape["ball"], Vec3(1)), paint, {}, sides);
    } else if (shape.Has("hoop")) {
      _clay.Hoop(Vec3(0), shape["hoop"].AsFloat(), Number(shape, "half", 0.1f), paint, {}, upright,
                 std::max(sides, 12));
    } else if (shape.Has("tube")) {
      AddTube(shape, paint, sides);
    } else if (shape.Has("loft")) {
      AddLoft(shape, paint, sides, within.prop);
    } else if (shape.Has("leaf")) {
      _clay.Leaf(Vec3(0), Outline(shape["leaf"]), Number(shape, "thick", 0.05f), paint, {});
    } else if (shape.Has("prism")) {
      _clay.Prism(Outline(shape["prism"]), Number(shape, "thick", 0.05f), 0, paint);
    } else {
      throw std::runtime_error("a shape is a box, block, ball, hoop, tube, loft, leaf, prism, prop or group");
    }
  }

  // The edges are cut, so that they catch the light, but not those of a thin box.
  void AddBox(Vec3 half, const Paint& paint) {
    constexpr float cut = 0.04f;
    const float x = half.x, y = half.y;
    if (std::min({half.x, half.y, half.z}) < 2.5f * cut)
      return _clay.Prism({{x, y}, {-x, y}, {-x, -y}, {x, -y}}, half.z, 0, paint);
    _clay.Prism({{x, y - cut},
                 {x - cut, y},
                 {cut - x, y},
                 {-x, y - cut},
                 {-x, cut - y},
                 {cut - x, -y},
                 {x - cut, -y},
                 {x, cut - y}},
                half.z, cut, paint);
  }

  void AddTube(const Json::Value& shape, const Paint& paint, int32_t sides) {
    std::vector<Vec3> path;
    for (const Json::Value point : shape["tube"].Elements()) path.push_back(Numbers(point, Vec3(0)));
    std::vector<float> halves;
    for (const Json::Value half : shape["halves"].Elements()) halves.push_back(half.AsFloat());
    if (path.size() < 2 || halves.empty()) throw std::runtime_error("a tube needs two points and \"halves\"");
    _clay.Tube(path, halves, paint, {}, sides);
  }

  void AddLoft(const Json::Value& shape, const Paint& paint, int32_t sides, const Json::Value& prop) {
    std::vector<Sculpture::Ring> rings;
    for (const Json::Value ring : shape["loft"].Elements()) {
      rings.push_back({.center = Vec3(0, ring[0].AsFloat(), 0),
                       .half = {ring[1].AsFloat(), ring[2].AsFloat()},
                       .paint = ring.Size() > 3 ? PaintOf(shape, ring[3], prop) : paint,
                       .square = shape["square"].AsFloat()});
    }
    if (rings.size() < 2) throw std::runtime_error("a loft needs two rings");
    _clay.Loft(rings, sides);
  }

  const Packing& _packing;
  const Json::Value _sharedColors;
  Sculpture _clay;
  uint32_t _chance = 1;
};

// A square of one unit, with a whole texture on it.
std::string Square(bool lies) {
  Mesh mesh;
  std::vector<Vec3> positions;
  const std::vector<Vec2> uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (const Vec2& uv : uvs)
    positions.push_back(lies ? Vec3(uv.x - 0.5f, 0, uv.y - 0.5f) : Vec3(uv - 0.5f, 0));
  mesh.SetPositions(std::move(positions));
  mesh.SetUvs(uvs);
  mesh.SetNormals(std::vector<Vec3>(4, lies ? Vec3(0, 1, 0) : Vec3(0, 0, -1)));
  mesh.SetTriangles({0, 1, 2, 2, 3, 0});
  return mesh.Save();
}

std::string LayoutOf(const std::string& name, const Json::Value& description) {
  const std::string material =
      description.Has("material") ? description["material"].Text() : "Materials/Solid";
  const Json::Value renderer = Json::Value::Object(
      {{"class", "MeshRenderer"}, {"mesh", "Meshes/" + name}, {"materials", Json::Value::Array({material})}});
  return Json::Writer::Write(
      Json::Value::Object({{"name", name}, {"components", Json::Value::Array({renderer})}}));
}

// Adds the files of all props that these shapes use.
void AddParts(const Packing& packing, const Json::Value& shapes, std::vector<std::string>& files) {
  for (const Json::Value shape : shapes.Elements()) {
    AddParts(packing, shape["group"], files);
    if (!shape.Has("prop") || std::ranges::count(files, FileOf(shape)) > 0) continue;
    const Json::Value part = packing.Parse(FileOf(shape));
    files.push_back(FileOf(shape));
    AddParts(packing, part["shapes"], files);
  }
}

std::vector<std::string> SourcesOf(const Packing& packing, const std::string& file) {
  std::vector<std::string> files = {file};
  try {
    AddParts(packing, packing.Parse(file)["shapes"], files);
  } catch (const std::exception&) {
    // It is reported when the prop is carved.
  }
  return files;
}

}  // namespace

void PackProps(Packing& packing) {
  packing.Make("plain meshes", {}, [] {
    return Packing::Outputs{{"Resources/Meshes/Ground.mesh", Square(true)},
                            {"Resources/Meshes/Quad.mesh", Square(false)}};
  });
  std::vector<std::string> files = packing.Files("props");
  const bool hasPalette = std::erase(files, palette) > 0;
  for (const std::string& file : files) {
    std::vector<std::string> sources = SourcesOf(packing, file);
    if (hasPalette) sources.push_back(palette);
    const std::string name = std::filesystem::path(file).stem();
    packing.Make("prop " + name, sources, [&] {
      const Json::Value description = packing.Parse(file);
      PropCarver carver(packing, hasPalette ? packing.Parse(palette) : Json::Value());
      return Packing::Outputs{{"Resources/Meshes/" + name + ".mesh", carver.Carve(description)->Save()},
                              {"Resources/Props/" + name + ".layout.json", LayoutOf(name, description)}};
    });
  }
}
