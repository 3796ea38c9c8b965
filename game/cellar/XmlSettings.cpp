#include "game/cellar/XmlSettings.h"

#include <pugixml.hpp>

#include "game/cellar/LoggingManager.h"
#include "json/Text.h"

namespace {

// All elements of the document, in the order in which they begin.
struct Elements final : pugi::xml_tree_walker {
  bool for_each(pugi::xml_node& node) override {
    if (node.type() == pugi::node_element) all.push_back(node);
    return true;
  }
  std::vector<pugi::xml_node> all;
};

SettingList ReadFrom(std::span<const pugi::xml_node> elements) {
  SettingList settings;
  for (size_t i = 0; i < elements.size(); ++i) {
    const std::string kind = Json::AsciiLower(elements[i].name());
    const std::string name = elements[i].attribute("Name").value();
    if (kind == "value") {
      settings.push_back(std::make_shared<Setting>(name, elements[i].attribute("Value").value()));
    } else if (kind == "values") {
      LoggingManager::LogWarning("Untested code reached in XmlSettings.Load()");
      settings.push_back(std::make_shared<ListSetting>(name, ReadFrom(elements.subspan(i + 1))));
      break;
    }
  }
  return settings;
}

}  // namespace

Settings XmlSettings::Load(const std::string& path) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_file(path.c_str());
  if (!result) throw std::runtime_error(path + ": " + result.description());
  Elements elements;
  document.traverse(elements);
  return Settings(ReadFrom(elements.all));
}

std::shared_ptr<const INamedSetting> Settings::Find(std::string_view name) const {
  const std::string wanted = Json::AsciiLower(name);
  const auto setting = std::ranges::find_if(
      _settings, [&](const auto& known) { return Json::AsciiLower(known->Name()) == wanted; });
  return setting == _settings.end() ? nullptr : *setting;
}

Setting Settings::Get(std::string_view name, std::string_view absent) const {
  const std::shared_ptr<const Setting> setting = Get<Setting>(name);
  return setting ? *setting : Setting(std::string(name), std::string(absent));
}
