#include <filesystem>

#include "json/Parser.h"
#include "tools/pack/Packing.h"

// content/icons/<person>.svg has the icons of a person's moves, each as a group of 48 by 48 units:
//
//   <g id="ashka_quick_step" class="basic"><path class="line accent" d="..."/></g>
//
// This becomes the texture icon_ashka_quick_step. The group's class names its background. Shapes with the
// class "accent", "bright" or "shade" get the accent color of the person's figure, or brass if it has none.
// common.svg has the backgrounds, the other colors, and the shapes that all icons share.
namespace {

const std::string common = "icons/common.svg";
constexpr Color brass{0.88f, 0.69f, 0.37f, 1}, ivory{0.97f, 0.92f, 0.83f, 1}, night{0.08f, 0.1f, 0.18f, 1};

struct Icon {
  std::string move, ground;
};

std::string_view Between(std::string_view text, std::string_view begin, std::string_view end) {
  const size_t first = text.find(begin);
  if (first == text.npos) return {};
  text.remove_prefix(first + begin.size());
  return text.substr(0, text.find(end));
}

std::string DrawingsOf(std::string_view svg) {
  return std::string(Between(svg, ">", "</svg>"));
}

std::vector<Icon> IconsOf(std::string_view sheet, const std::string& person) {
  std::vector<Icon> icons;
  const std::string mark = "<g id=\"" + person + "_";
  for (size_t at = sheet.find(mark); at != sheet.npos; at = sheet.find(mark, at + 1)) {
    const std::string_view tag = Between(sheet.substr(at), "<", ">");
    icons.push_back({std::string(Between(tag, "id=\"", "\"")), std::string(Between(tag, "class=\"", "\""))});
    if (icons.back().ground.empty()) throw std::runtime_error(icons.back().move + " names no ground");
  }
  return icons;
}

std::string StyleOf(Color accent) {
  const auto rule = [](const std::string& name, Color32 color) {
    return "." + name + " {color: rgb(" + std::to_string(color.r) + "," + std::to_string(color.g) + "," +
           std::to_string(color.b) + ")}";
  };
  return "<style>" + rule("accent", accent) + rule("bright", Lerp(accent, ivory, 0.5f)) +
         rule("shade", Lerp(accent, night, 0.42f)) + "</style>";
}

Image Draw(const Icon& icon, const std::string& drawings) {
  return DrawSvg(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="80" height="80" viewBox="0 0 48 48"><defs>)" +
      drawings +
      R"x(</defs><g clip-path="url(#tile)" stroke-width="3" stroke-linecap="round" stroke-linejoin="round">)x" +
      "<use href=\"#" + icon.ground + "\"/><use filter=\"url(#cut)\" href=\"#" + icon.move +
      "\"/></g></svg>");
}

Color AccentOf(const Json::Value& figure) {
  return Color::Parse(figure["colors"]["accent"].View()).value_or(brass);
}

}  // namespace

void PackIcons(Packing& packing) {
  const std::vector<std::string> figures = packing.Files("figures");
  for (const std::string& file : packing.Files("icons")) {
    if (file == common) continue;
    const std::string person = std::filesystem::path(file).stem(), figure = "figures/" + person + ".json";
    const bool hasFigure = std::ranges::count(figures, figure) > 0;
    std::vector<std::string> sources = {file, common};
    if (hasFigure) sources.push_back(figure);
    packing.Make("icons of " + person, sources, [&] {
      const std::string sheet = packing.Read(file);
      const std::string drawings = StyleOf(hasFigure ? AccentOf(packing.Parse(figure)) : brass) +
                                   DrawingsOf(packing.Read(common)) + DrawingsOf(sheet);
      Packing::Outputs outputs;
      for (const Icon& icon : IconsOf(sheet, person))
        outputs.emplace_back("Resources/Icons/icon_" + icon.move + ".png", Draw(icon, drawings).ToPng());
      return outputs;
    });
  }
}
