#include <filesystem>

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Land.h"
#include "tools/pack/Packing.h"

// Each content/lands/<name>.json becomes the land of the map whose record has "Land": "land_<name>". The
// nodes of the record, about 13 units apart, determine its shape, so this is a complete land:
//
//   {"like": "meadows"}
//
// Everything that it leaves out is taken from the land that it is "like":
//
//   "front": 8, "back": 22     how far it reaches in front of the roads and behind them
//   "colors": {...}            grass, sunny, moss, earth, wall, rock, deep, road, water, foam, and new ones
//   "land", "gaps", "water", "hills": [[radius, x, z, x, z, ...], ...]   strokes that are added or cut away
//   "terraces": 3              steps of the hills
//   "patches": [[x, z, width, depth, turn, color, color of furrows], ...]
//   "places": [[prop, x, z, turn, scale, height], ...]                    the last three may be left out
//   "scatter": [{"props": [...], "every": 3, "scale": [0.8, 1.2], "cover": 0.4, "where": "shore"}, ...]
//                              where: "road", "shore", "water", "hills" or anywhere
//   "children": [...]          more objects of its layout, for things that move
//   "lights": {"": layout, "_heroic": layout}    each makes an asset "land_<name><ending>" in that light

namespace {

using Value = Json::Value;

Value Describe(const Packing& packing, const std::string& name, int32_t depth = 0) {
  if (depth > 8) throw std::runtime_error("it is like itself");
  const Value own = packing.Parse("lands/" + name + ".json");
  if (!own.Has("like")) return own;
  const Value whole = Describe(packing, own["like"].Text(), depth + 1), colors = whole["colors"];
  for (const auto& [key, value] : own.Members()) whole.SetItem(key, value);
  for (const auto& [key, value] : own["colors"].Members()) colors.SetItem(key, value);
  whole.SetItem("colors", colors);
  return whole;
}

// The parts of the map's record that shape the land. Null for a land that only serves as a model for others.
Value MapOn(const Value& maps, const std::string& asset) {
  for (const auto& [id, map] : maps.Members()) {
    if (map["Land"].View() == asset)
      return Value::Object({{"Nodes", map["Nodes"]}, {"Dependencies", map["Dependencies"]}});
  }
  return {};
}

// The packed meshes of all props that a land names, by name.
std::map<std::string, std::string> PropsOf(const Packing& packing, const Value& description) {
  std::vector<std::string> names = {"land_plank", "land_posts", "land_cloud"};
  for (const Value place : description["places"].Elements()) names.push_back(place[0].Text());
  for (const Value rule : description["scatter"].Elements()) {
    for (const Value prop : rule["props"].Elements()) names.push_back(prop.Text());
  }
  std::map<std::string, std::string> props;
  for (const std::string& name : names) {
    if (props.contains(name)) continue;
    std::optional<std::string> bytes = ReadFile(packing.Package() + "/Resources/Meshes/" + name + ".mesh");
    if (!bytes) throw std::runtime_error("there is no prop \"" + name + "\"");
    props[name] = std::move(*bytes);
  }
  return props;
}

Value Drawn(const std::string& path, const char* part, const std::string& material) {
  const Value renderer = Value::Object(
      {{"class", "MeshRenderer"}, {"mesh", path + part}, {"materials", Value::Array({material})}});
  return Value::Object({{"name", part}, {"components", Value::Array({renderer})}});
}

std::string LayoutOf(const std::string& path, const Value& description, const Value& light) {
  const Value children =
      Value::Array({Value::Object({{"use", light}}), Drawn(path, "ground", path + "paint"),
                    Drawn(path, "water", path + "flow"), Drawn(path, "things", "Materials/Land")});
  for (const Value child : description["children"].Elements()) children.Append(child);
  return Json::Writer::Write(Value::Object({{"name", "Land"}, {"children", children}}));
}

std::string MaterialOf(const std::string& path, const Rect& area, float flow) {
  const Value values = Value::Object({{"_MainTex", path + "paint"},
                                      {"_Area", Value::Array({area.x, area.y, area.w, area.h})},
                                      {"_Flow", flow}});
  return Json::Writer::Write(Value::Object({{"shader", "Lit/Land"}, {"values", values}}));
}

Packing::Outputs MakeLand(const std::string& name, const Value& description, const Value& map,
                          const std::map<std::string, std::string>& packedProps) {
  std::map<std::string, std::unique_ptr<Mesh>> props;
  for (const auto& [prop, bytes] : packedProps) props[prop] = Mesh::Load(bytes);
  const Land land(description, map, [&](const std::string& prop) -> const Mesh& { return *props.at(prop); });
  const Land::Parts parts = land.Finish();

  const std::string path = "Lands/" + name + "/";
  Packing::Outputs outputs = {{path + "ground.mesh", parts.ground->Save()},
                              {path + "water.mesh", parts.water->Save()},
                              {path + "things.mesh", parts.things->Save()},
                              {path + "paint.png", parts.paint.ToPng()},
                              {path + "paint.material.json", MaterialOf(path, land.Area(), 0)},
                              {path + "flow.material.json", MaterialOf(path, land.Area(), 1)}};
  for (const auto& [ending, light] : description["lights"].Members())
    outputs.emplace_back(path + "land_" + name + std::string(ending) + ".layout.json",
                         LayoutOf(path, description, light));
  return outputs;
}

}  // namespace

void PackLands(Packing& packing) {
  const std::vector<std::string> files = packing.Files("lands");
  const std::optional<std::string> database = ReadFile(packing.Package() + "/Data/data/ProtoDB.json");
  if (files.empty() || !database) return;
  const Value maps = Json::Parser::Parse(*database)["Map"];
  for (const std::string& file : files) {
    try {
      const std::string name = std::filesystem::path(file).stem();
      const Value description = Describe(packing, name), map = MapOn(maps, "land_" + name);
      if (map.IsNull()) continue;
      const std::map<std::string, std::string> props = PropsOf(packing, description);
      std::string settings = Json::Writer::Write(description) + Json::Writer::Write(map);
      for (const auto& [prop, bytes] : props) settings += Crypto::Sha1Text(bytes);
      packing.Make(
          "land " + name, {file}, [&] { return MakeLand(name, description, map, props); }, settings);
    } catch (const std::exception& problem) {
      packing.Problem(file, problem);
    }
  }
}
