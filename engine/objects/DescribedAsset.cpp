#include "engine/objects/DescribedAsset.h"

#include "engine/base/Log.h"
#include "engine/objects/Layout.h"
#include "json/Parser.h"

Ref<Object> OutsideReading::FindObject(std::string_view path) {
  constexpr std::string_view outside = "template:";
  if (!path.starts_with(outside)) return nullptr;
  const Ref<Template> found = Resources::Load<Template>(std::string(path.substr(outside.size())));
  return found ? &found->Root() : nullptr;
}

Ref<Tracked> OutsideReading::FindAsset(std::string_view name, const std::type_info& type) {
  return Resources::Load(std::string(name), type);
}

namespace {

class AssetReading final : public OutsideReading {
 public:
  AssetReading(std::string name, Json::Reading* listener) : _place{std::move(name)}, _listener(listener) {}

  void Enter(std::string_view part) override { _place.emplace_back(part); }
  void Leave() override { _place.pop_back(); }

  void Problem(const std::string& text) override {
    std::string place;
    for (const std::string& part : _place) place += (place.empty() ? "" : "/") + part;
    _listener ? _listener->Problem(place + ": " + text) : Log::Warning("Asset " + place + ": " + text);
  }

  void Names(std::string_view what, const std::string& name) override {
    if (_listener) _listener->Names(what, name);
  }

 private:
  std::vector<std::string> _place;
  Json::Reading* _listener;
};

}  // namespace

Json::Value DescribedAsset::Parse(const std::string& bytes) {
  return Json::Parser::Parse(bytes);
}

void DescribedAsset::ReadInto(void* asset, const Json::TypeInfo& type, const Json::Value& fields,
                              const std::string& name, Json::Reading* listener) {
  AssetReading reading(name, listener);
  if (!fields.IsObject()) return reading.Problem("an object is expected");
  type.Read(asset, fields, reading);
}
