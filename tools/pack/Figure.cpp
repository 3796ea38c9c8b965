#include "tools/pack/Figure.h"

#include "json/Text.h"
#include "tools/pack/Carver.h"

namespace {

Json::Value AsALegend(const Json::Value& description) {
  const Json::Value legend = description["legend"], changed = Json::Factory::Clone(description);
  for (const auto [name, color] : legend["colors"].Members()) changed["colors"].SetItem(name, color);
  const auto isLeftOff = [&](const Json::Value& part) {
    for (const Json::Value name : legend["without"].Elements()) {
      if (name.View() == part.View() || name.View() == part["part"].View()) return true;
    }
    return false;
  };
  const Json::Value parts = Json::Value::Array();
  for (const Json::Value part : description["parts"].Elements()) {
    if (!isLeftOff(part)) parts.Append(part);
  }
  for (const Json::Value part : legend["parts"].Elements()) parts.Append(part);
  changed.SetItem("parts", parts);
  return changed;
}

}  // namespace

Bone Skeleton::ParentOf(Bone bone) {
  switch (bone) {
    case Bone::LeftUpperArm:
    case Bone::RightUpperArm:
    case Bone::Cloak:
    case Bone::LeftWing:
    case Bone::RightWing:
      return Bone::Chest;
    case Bone::Nock:
      return Bone::LeftHand;
    case Bone::LeftUpperLeg:
    case Bone::RightUpperLeg:
    case Bone::Hem:
      return Bone::Hips;
    case Bone::Tail:
    case Bone::Lids:
    case Bone::Eyes:
      return Bone::Head;
    default:
      return static_cast<Bone>(static_cast<int32_t>(bone) - 1);
  }
}

std::string ModelOf(const std::string& hero, int32_t rank) {
  if (rank < firstHonoredRank) return hero;
  return hero + (rank < legendRank ? "_rank" + std::to_string(rank) : "_legend");
}

Figure CarveFigure(const Json::Value& description, int32_t rank) {
  if (!description.IsObject())
    throw std::runtime_error("a figure is an object with \"body\", \"colors\" and \"parts\"");
  return Carver(rank < legendRank ? description : AsALegend(description)).Carve(rank);
}
