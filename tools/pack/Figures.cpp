#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Moves.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Portrait.h"

// content/figures/<name>.json become figures that can be shown: Layout::Show("Figures/<name>"), with a mesh,
// bones of their own, a portrait, and clips for the states of "Figures/Hero".
namespace {

Json::Value List(Vec3 vector) {
  return Json::Value::Array({vector.x, vector.y, vector.z});
}

Json::Value BoneObject(const Skeleton& skeleton, Bone bone) {
  const Json::Value children = Json::Value::Array();
  for (int32_t child = static_cast<int32_t>(bone) + 1; child < static_cast<int32_t>(Bone::Count); ++child) {
    if (Skeleton::ParentOf(static_cast<Bone>(child)) == bone) {
      children.Append(BoneObject(skeleton, static_cast<Bone>(child)));
    }
  }
  const Json::Value object = Json::Value::Object(
      {{"name", boneNames[static_cast<size_t>(bone)]}, {"position", List(skeleton.FromParent(bone))}});
  if (!children.IsEmpty()) object.SetItem("children", children);
  return object;
}

Packing::Outputs MakeFigure(const std::string& name, const Json::Value& description) {
  const Figure figure = CarveFigure(description);
  const std::string path = "Figures/" + name;
  Packing::Outputs outputs;
  const Json::Value clips = Json::Value::Object();
  for (const auto& [move, clip] : MakeMoves(figure)) {
    outputs.emplace_back("Resources/" + path + "/" + move + ".clip", clip.Save());
    clips.SetItem(move, path + "/" + move);
    if (move != "Proud") continue;
    const Color accent = Color::Parse(description["colors"]["accent"].View()).value_or(Color());
    outputs.emplace_back("Resources/" + path + "/portrait_" + name + ".png",
                         PaintPortrait(figure, clip, accent).ToPng());
  }
  outputs.emplace_back("Resources/" + path + ".mesh", figure.mesh->Save());
  outputs.emplace_back(
      "Resources/" + path + ".animator.json",
      Json::Writer::Write(Json::Value::Object({{"base", "Figures/Hero"}, {"clips", clips}})));

  const float shadow = figure.body.height * 0.62f * std::max(figure.body.girth, figure.body.shoulders);
  const float overHead = figure.skeleton.At(Bone::Head).y + figure.body.height * 0.26f * figure.body.head;
  const Json::Value body = Json::Value::Object({{"class", "SkinnedRenderer"},
                                                {"mesh", path},
                                                {"materials", Json::Value::Array({"Materials/Figure"})},
                                                {"skeleton", ""}});
  const Json::Value ground = Json::Value::Object({{"class", "MeshRenderer"},
                                                  {"mesh", "Meshes/Ground"},
                                                  {"materials", Json::Value::Array({"Materials/Contact"})},
                                                  {"castsShadows", false}});
  const Json::Value layout = Json::Value::Object(
      {{"name", name},
       {"components",
        Json::Value::Array({Json::Value::Object({{"class", "Animator"}, {"controller", path}})})},
       {"children",
        Json::Value::Array(
            {Json::Value::Object({{"name", "Body"}, {"components", Json::Value::Array({body})}}),
             Json::Value::Object({{"name", "Contact"},
                                  {"position", Json::Value::Array({0, 0.01f, 0})},
                                  {"scale", shadow},
                                  {"components", Json::Value::Array({ground})}}),
             Json::Value::Object({{"name", "EnemyHealthBarNode"}, {"position", List({0, overHead, 0})}}),
             BoneObject(figure.skeleton, Bone::Hips)})}});
  outputs.emplace_back("Resources/" + path + ".layout.json", Json::Writer::Write(layout));
  return outputs;
}

}  // namespace

void PackFigures(Packing& packing) {
  for (const std::string& file : packing.Files("figures")) {
    const size_t begin = file.find('/') + 1;
    const std::string name = file.substr(begin, file.rfind('.') - begin);
    packing.Make("figure " + name, {file},
                 [&] { return MakeFigure(name, Json::Parser::Parse(packing.Read(file))); });
  }
}
