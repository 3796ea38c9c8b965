#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Moves.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Portrait.h"
#include "tools/pack/ThereAre.h"

// Each content/figures/<name>.json becomes a figure with its own mesh, bones and portrait, and a clip for
// each act that a state of "Figures/Hero" plays. Layout::Show("Figures/<name>") shows it. A figure with a
// "legend" also gets a model for each higher rank, "Figures/<name>/<name>_rank2" and so on.
namespace {

const std::string statesFile = "resources/Figures/Hero.animator.json";

Json::Value List(Vec3 vector) {
  return Json::Value::Array({vector.x, vector.y, vector.z});
}

Json::Value Node(std::string_view name, Vec3 position) {
  return Json::Value::Object({{"name", name}, {"position", List(position)}});
}

Json::Value BoneNode(const Figure& figure, Bone bone) {
  const Json::Value children = Json::Value::Array();
  for (int32_t child = static_cast<int32_t>(bone) + 1; child < static_cast<int32_t>(Bone::Count); ++child) {
    if (Skeleton::ParentOf(static_cast<Bone>(child)) == bone)
      children.Append(BoneNode(figure, static_cast<Bone>(child)));
  }
  const Vec3 place = figure.skeleton.At(bone);
  if (bone == figure.weapon.hand) children.Append(Node("WeaponTip", figure.weapon.place - place));
  if (bone == figure.offhand.hand) children.Append(Node("OffhandTip", figure.offhand.place - place));
  if (bone == Bone::Head) children.Append(Node("Overhead", {0, figure.body.HeadHeight() * 1.45f, 0}));

  const Json::Value node = Node(boneNames[static_cast<size_t>(bone)], figure.skeleton.FromParent(bone));
  if (!children.IsEmpty()) node.SetItem("children", children);
  return node;
}

Json::Value SkinNode(std::string_view name, const std::string& mesh) {
  const Json::Value renderer = Json::Value::Object({{"class", "SkinnedRenderer"},
                                                    {"mesh", mesh},
                                                    {"materials", Json::Value::Array({"Materials/Figure"})},
                                                    {"skeleton", ""}});
  return Json::Value::Object({{"name", name}, {"components", Json::Value::Array({renderer})}});
}

Json::Value ContactNode(const Body& body) {
  const Json::Value ground = Json::Value::Object({{"class", "MeshRenderer"},
                                                  {"mesh", "Meshes/Ground"},
                                                  {"materials", Json::Value::Array({"Materials/Contact"})},
                                                  {"castsShadows", false}});
  const Json::Value node = Node("Contact", {0, 0.01f, 0});
  node.SetItem("scale", body.height * 0.62f * std::max(body.girth, body.shoulders));
  node.SetItem("components", Json::Value::Array({ground}));
  return node;
}

// Makes everything that belongs to one figure.
class FigureMaker {
 public:
  FigureMaker(const Packing& packing, std::string name, Json::Value description)
      : _packing(packing),
        _name(std::move(name)),
        _path("Figures/" + _name),
        _description(std::move(description)),
        _figure(CarveFigure(_description)) {}

  Packing::Outputs Make() {
    AddClips();
    Add(_path + ".mesh", _figure.shown->Save());
    Add(_path + ".layout.json", LayoutOf(_name, {SkinNode("Body", _path)}));
    AddPortrait(_name, _figure, false);
    if (_description.Has("legend")) AddRanks();
    return std::move(_outputs);
  }

 private:
  void Add(const std::string& resource, std::string bytes) {
    _outputs.emplace_back("Resources/" + resource, std::move(bytes));
  }

  // The bones that move some part of the figure, at any rank.
  std::array<bool, boneNames.size()> BonesThatCarry() const {
    const Figure legend = CarveFigure(_description, _description.Has("legend") ? legendRank : 1);
    std::array<bool, boneNames.size()> carries{};
    for (size_t bone = boneNames.size(); bone-- > 0;) {
      carries[bone] |= !_figure.mesh->boneBounds[bone].Empty() || !legend.mesh->boneBounds[bone].Empty();
      if (carries[bone] && bone > 0)
        carries[static_cast<size_t>(Skeleton::ParentOf(static_cast<Bone>(bone)))] = true;
    }
    return carries;
  }

  void AddClips() {
    const Repertoire repertoire = RepertoireOf(_description, [&](const std::string& file) {
      const std::vector<std::string> manners = _packing.Files("acts");
      if (std::ranges::count(manners, file) == 0)
        throw std::runtime_error("there is no " + file + ThereAre(manners));
      return _packing.Parse(file);
    });
    const Json::Value places = Json::Value::Object(), ofActs = Json::Value::Object(),
                      ofStates = Json::Value::Object();
    const Json::Value controller = _packing.Parse(statesFile);
    const auto carries = BonesThatCarry();
    for (const auto [state, entry] : controller["states"].Members()) {
      const std::string name = entry["clip"].Text();
      if (!places.Has(name)) {
        const Act act = repertoire.Read(name);
        Clip clip = Record(_figure, act);
        places.SetItem(name, _path + "/" + name);
        ofActs.SetItem(name, TimingOf(_figure, act, clip).ToJson());
        if (name == "Proud") _proud = PlaceBones(_figure.skeleton, clip, 0);
        for (size_t bone = 0; bone < clip.tracks.size(); ++bone) {
          if (!carries[bone]) clip.tracks[bone] = {};
        }
        Add(_path + "/" + name + ".clip", clip.Save());
      }
      ofStates.SetItem(state, ofActs[name]);
    }
    Add(_path + ".animator.json",
        Json::Writer::Write(Json::Value::Object({{"base", "Figures/Hero"}, {"clips", places}})));
    _outputs.emplace_back(TimingsFileOf(_name), Json::Writer::Write(ofStates, false));
  }

  void AddRanks() {
    for (int32_t rank = firstHonoredRank; rank <= legendRank; ++rank) {
      const std::string model = ModelOf(_name, rank), path = _path + "/" + model;
      const Figure honored = CarveFigure(_description, rank);
      const bool isLegend = rank == legendRank;
      if (isLegend) {
        Add(path + ".mesh", honored.shown->Save());
        AddPortrait(model, honored, true);
      }
      Add(path + "_honors.mesh", honored.honors->Save());
      Add(path + ".layout.json", LayoutOf(model, {SkinNode("Body", isLegend ? path : _path),
                                                  SkinNode("rankMask", path + "_honors")}));
    }
  }

  void AddPortrait(const std::string& model, const Figure& figure, bool isLegend) {
    const Color accent = Color::Parse(_description["colors"]["accent"].View()).value_or(Color());
    Add(_path + "/portrait_" + model + ".png", PaintPortrait(figure, _proud, accent, isLegend).ToPng());
  }

  std::string LayoutOf(const std::string& model, std::initializer_list<Json::Value> skins) const {
    const float head = _figure.skeleton.At(Bone::Head).y, headHeight = _figure.body.HeadHeight();
    const Json::Value children = Json::Value::Array(skins);
    children.Append(ContactNode(_figure.body));
    children.Append(Node("EnemyHealthBarNode", {0, head + headHeight * 1.58f, 0}));
    children.Append(Node("CombatTextNode", {0, head, 0}));
    children.Append(BoneNode(_figure, Bone::Hips));
    const Json::Value components =
        Json::Value::Array({Json::Value::Object({{"class", "Animator"}, {"controller", _path}})});
    if (_description.Has("legend")) {  // a hero, who can also be an opponent
      components.Append(
          Json::Value::Object({{"class", "MaterialOverrideLink"}, {"materialOverridePrefabName", "Rival"}}));
    }
    return Json::Writer::Write(
        Json::Value::Object({{"name", model}, {"components", components}, {"children", children}}));
  }

  const Packing& _packing;
  const std::string _name, _path;
  const Json::Value _description;
  const Figure _figure;
  BonePlaces _proud;
  Packing::Outputs _outputs;
};

}  // namespace

void PackFigures(Packing& packing) {
  for (const std::string& file : packing.Files("figures")) {
    const size_t begin = file.find('/') + 1;
    const std::string name = file.substr(begin, file.rfind('.') - begin);
    std::vector<std::string> sources = packing.Files("acts");
    sources.insert(sources.begin(), {file, statesFile});
    packing.Make("figure " + name, sources,
                 [&] { return FigureMaker(packing, name, packing.Parse(file)).Make(); });
  }
}
