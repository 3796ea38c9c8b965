#include "engine/toolkit/Anchors.h"

namespace {

void ReadTarget(Anchor& anchor, const Json::Value& target, Json::Reading& reading) {
  anchor.toParent = target.IsNull() || target.View() == "parent";
  anchor.target = nullptr;
  if (!anchor.toParent) Json::FieldOf<Ref<Object>>::Read(anchor.target, target, reading);
}

}  // namespace

void Json::FieldOf<Anchors>::Read(Anchors& field, const Value& value, Reading& reading) {
  if (value.IsNumber()) {
    const int32_t inside = value.AsInt();
    field = Anchors();
    for (Anchor* anchor : field.All()) {
      anchor->toParent = true;
      anchor->offset = anchor->at == 0 ? inside : -inside;
    }
    return;
  }
  if (!value.IsObject()) return reading.Problem("anchors are a number or an object");
  const std::pair<std::string_view, Anchor*> edges[] = {
      {"left", &field.left}, {"bottom", &field.bottom}, {"right", &field.right}, {"top", &field.top}};
  for (const auto [key, edge] : value.Members()) {
    if (key == "to") continue;
    const auto found = std::ranges::find(edges, key, &std::pair<std::string_view, Anchor*>::first);
    if (found == std::end(edges)) {
      reading.Problem("anchors have no \"" + std::string(key) + "\"");
      continue;
    }
    Anchor& anchor = *found->second;
    if (edge.IsNull()) {
      anchor.Clear();
      continue;
    }
    ReadTarget(anchor, edge["to"].IsNull() ? value["to"] : edge["to"], reading);
    if (edge.IsNumber()) {
      anchor.offset = edge.AsInt();
      continue;
    }
    if (!edge["at"].IsNull()) anchor.at = edge["at"].AsFloat();
    anchor.offset = edge["offset"].AsInt();
  }
}

void Json::FieldOf<Anchors>::Copy(Anchors& to, const Anchors& from, Copying& copying) {
  to = from;
  Anchors original = from;
  for (size_t i = 0; i < 4; ++i) {
    FieldOf<Ref<Object>>::Copy(to.All()[i]->target, original.All()[i]->target, copying);
  }
}
