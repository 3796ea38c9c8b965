#include "tools/pack/Timing.h"

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "tools/pack/Packing.h"

Json::Value Timing::ToJson() const {
  const Json::Value marks = Json::Value::Array();
  for (const int32_t blow : blows) marks.Append(blow);
  return Json::Value::Object({{"frames", frames}, {"swing", swing}, {"blows", marks}, {"reach", reach}});
}

std::string TimingsFileOf(const std::string& person) {
  return "Timings/" + person + ".json";
}

Timing TimingOf(const Packing& packing, const std::string& person, std::string_view state) {
  const std::optional<std::string> text = ReadFile(packing.Package() + "/" + TimingsFileOf(person));
  if (!text) throw std::runtime_error("there is no figure \"" + person + "\"");
  const Json::Value written = Json::Parser::Parse(*text)[state];
  if (written.IsNull()) throw std::runtime_error("figures have no state \"" + std::string(state) + "\"");
  Timing timing{written["frames"].AsInt(), written["swing"].AsInt(), {}, written["reach"].AsFloat()};
  for (const Json::Value blow : written["blows"].Elements()) timing.blows.push_back(blow.AsInt());
  return timing;
}

std::string TimingsHash(const Packing& packing) {
  const Folder timings(packing.Package() + "/Timings");
  std::string all;
  for (const std::string& name : timings.Names()) all += name + timings.Read(name).value_or("");
  return Crypto::Sha1Text(all);
}
