#include "engine/objects/Layers.h"

namespace {

constexpr std::pair<std::string_view, int32_t> names[] = {
    {"Default", Layers::Default},       {"Floaters", Layers::Floaters},
    {"Water", Layers::Water},           {"UI", Layers::UI},
    {"Combatants", Layers::Combatants}, {"Outline", Layers::Outline},
    {"TextEffect", Layers::TextEffect}, {"Map", 11},
};

}  // namespace

std::optional<int32_t> Layers::Find(std::string_view name) {
  const auto found = std::ranges::find(names, name, &std::pair<std::string_view, int32_t>::first);
  return found == std::end(names) ? std::nullopt : std::optional(found->second);
}

std::string_view Layers::Name(int32_t layer) {
  const auto found = std::ranges::find(names, layer, &std::pair<std::string_view, int32_t>::second);
  return found == std::end(names) ? "" : found->first;
}
