#include "json/Parser.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Sculpture.h"

// content/props/<name>.json become meshes: rooms, trees, stones, in the same carved style as the figures.
//
//   {"colors": {"stone": "#8A8FA8"}, "shapes": [
//     {"block": [1, 0.5, 1], "at": [0, 0.5, 0], "turn": [0, 45, 0], "color": "stone", "top": 0.9},
//     {"ball": [1, 1, 1]}, {"tube": [[0, 0, 0], [0, 1, 0]], "halves": [0.2, 0.1]}, {"hoop": 1, "half": 0.1},
//     {"loft": [[0, 1, 1], [2, 0.8, 0.8, "brass"]], "sides": 12, "square": 0.2},
//     {"leaf": [[0, 1], [-0.3, 0], [0.3, 0]], "thick": 0.05},
//     {"group": [...], "around": 8, "radius": 4}]}
//
// Sizes are halves. Each may have "glow" and "metal" (0 to 1). A group repeats its shapes in a circle, or
// "along" a step [x, y, z] "times" over.
namespace {

Vec3 Numbers(const Json::Value& list, Vec3 usual) {
  if (list.IsNull()) return usual;
  if (!list.IsArray() || list.Size() != 3) throw std::runtime_error("three numbers are expected");
  return {list[0].AsFloat(), list[1].AsFloat(), list[2].AsFloat()};
}

class PropCarver {
 public:
  explicit PropCarver(const Json::Value& description) : _description(description) {
    if (description.Has("softness")) _clay.softness = description["softness"].AsFloat();
    if (description.Has("shade")) _clay.shade = description["shade"].AsFloat();
  }

  std::unique_ptr<Mesh> Carve() {
    AddAll(_description["shapes"], "shapes", Vec3(0), Quat(1, 0, 0, 0));
    std::unique_ptr<Mesh> mesh = _clay.Finish({"Prop"}, {Vec3(0)});
    mesh->SetWeights({});
    mesh->boneNames.clear();
    mesh->bindPoses.clear();
    mesh->boneBounds.clear();
    return mesh;
  }

 private:
  void AddAll(const Json::Value& shapes, const std::string& place, Vec3 at, Quat turn) {
    for (int32_t i = 0; i < shapes.Size(); ++i) {
      const std::string here = place + "[" + std::to_string(i) + "]";
      try {
        Add(shapes[i], here, at + turn * Numbers(shapes[i]["at"], Vec3(0)),
            turn * FromEuler(Numbers(shapes[i]["turn"], Vec3(0))));
      } catch (const std::exception& problem) {
        const std::string text = problem.what();
        throw std::runtime_error(text.starts_with("shapes[") ? text : here + ": " + text);
      }
    }
  }

  Paint PaintOf(const Json::Value& shape, const std::string& name) const {
    const Json::Value known = _description["colors"][name];
    const std::optional<Color> color = Color::Parse(known.IsNull() ? std::string_view(name) : known.View());
    if (!color) throw std::runtime_error("there is no color \"" + name + "\"");
    return {*color, shape["glow"].AsFloat(), shape["metal"].AsFloat()};
  }

  void Add(const Json::Value& shape, const std::string& place, Vec3 at, Quat turn) {
    const auto number = [&](const char* name, float usual) {
      return shape.Has(name) ? shape[name].AsFloat() : usual;
    };
    if (shape.Has("group")) return Repeat(shape, place, at, turn);
    const Paint paint = PaintOf(shape, shape["color"].Text());
    const auto sides = static_cast<int32_t>(number("sides", 8));
    if (sides < 3 || sides > 256) throw std::runtime_error("\"sides\" must be 3 to 256");
    if (shape.Has("block")) {
      _clay.Block(at, Numbers(shape["block"], Vec3(1)), paint, {}, turn, number("top", 1));
    } else if (shape.Has("ball")) {
      _clay.Ball(at, Numbers(shape["ball"], Vec3(1)), paint, {}, sides, turn);
    } else if (shape.Has("hoop")) {
      _clay.Hoop(at, shape["hoop"].AsFloat(), number("half", 0.1f), paint, {}, turn, std::max(sides, 12));
    } else if (shape.Has("tube")) {
      std::vector<Vec3> path;
      for (const Json::Value point : shape["tube"].Elements())
        path.push_back(at + turn * Numbers(point, Vec3(0)));
      std::vector<float> halves;
      for (const Json::Value half : shape["halves"].Elements()) halves.push_back(half.AsFloat());
      if (path.size() < 2 || halves.empty())
        throw std::runtime_error("a tube needs two points and \"halves\"");
      _clay.Tube(path, halves, paint, {}, sides);
    } else if (shape.Has("loft")) {
      std::vector<Sculpture::Ring> rings;
      for (const Json::Value ring : shape["loft"].Elements()) {
        const Paint own = ring.Size() > 3 ? PaintOf(shape, ring[3].Text()) : paint;
        rings.push_back({at + turn * Vec3(0, ring[0].AsFloat(), 0),
                         {ring[1].AsFloat(), ring[2].AsFloat()},
                         own,
                         {},
                         number("square", 0),
                         turn});
      }
      if (rings.size() < 2) throw std::runtime_error("a loft needs two rings");
      _clay.Loft(rings, sides);
    } else if (shape.Has("leaf")) {
      std::vector<Vec2> outline;
      for (const Json::Value point : shape["leaf"].Elements())
        outline.emplace_back(point[0].AsFloat(), point[1].AsFloat());
      if (outline.size() < 3) throw std::runtime_error("a leaf needs three points");
      _clay.Leaf(at, outline, number("thick", 0.05f), paint, {}, turn);
    } else {
      throw std::runtime_error("a shape is a block, ball, hoop, tube, loft, leaf or group");
    }
  }

  void Repeat(const Json::Value& group, const std::string& place, Vec3 at, Quat turn) {
    const bool around = group.Has("around");
    const int32_t count = group[around ? "around" : "times"].AsInt();
    if (count < 1 || count > 1000)
      throw std::runtime_error("a group needs \"around\" or \"times\", 1 to 1000");
    const Vec3 step = Numbers(group["along"], Vec3(0));
    for (int32_t i = 0; i < count; ++i) {
      const auto part = static_cast<float>(i);
      const Quat turned = around ? turn * FromEuler({0, 360 * part / static_cast<float>(count), 0}) : turn;
      const Vec3 there = at + (around ? turned * Vec3(0, 0, group["radius"].AsFloat()) : turn * step * part);
      AddAll(group["group"], place + ".group", there, turned);
    }
  }

  const Json::Value _description;
  Sculpture _clay;
};

// One unit wide, with a whole texture on it.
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

}  // namespace

void PackProps(Packing& packing) {
  packing.Make("plain meshes", {}, [] {
    return Packing::Outputs{{"Resources/Meshes/Ground.mesh", Square(true)},
                            {"Resources/Meshes/Quad.mesh", Square(false)}};
  });
  for (const std::string& file : packing.Files("props")) {
    const size_t begin = file.find('/') + 1;
    const std::string name = file.substr(begin, file.rfind('.') - begin);
    packing.Make("prop " + name, {file}, [&] {
      const std::unique_ptr<Mesh> mesh = PropCarver(Json::Parser::Parse(packing.Read(file))).Carve();
      return Packing::Outputs{{"Resources/Meshes/" + name + ".mesh", mesh->Save()}};
    });
  }
}
