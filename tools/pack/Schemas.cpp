// content/analytics/Schemas.json lists the fields of each analytics event by type, as in {"int": [...]}.
// Every event also has the fields of the group "every", and of the groups that it names under "with".
#include "engine/web/AvroSchema.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/pack/Packing.h"

using Json::Value;

namespace {

void AddFields(const Value& fields, const Value& written, const Value& groups) {
  for (const auto [type, names] : written.Members()) {
    for (const Value& name : names.Elements()) {
      if (type != "with") {
        fields.Append(Value::Object({{"name", name}, {"type", type}}));
      } else if (groups.Has(name.View())) {
        AddFields(fields, groups[name.View()], {});
      } else {
        throw std::runtime_error("There is no group " + name.Text());
      }
    }
  }
}

Value WithFingerprint(std::string_view name, const Value& fields) {
  const Value schema = Value::Object({{"type", "record"}, {"name", name}, {"fields", fields}});
  try {
    const int64_t fingerprint = AvroSchema(Json::Writer::Write(schema, false)).Fingerprint();
    return Value::Object({{"fingerprint", fingerprint}, {"schema", schema}});
  } catch (const std::invalid_argument& fault) {
    throw std::runtime_error(std::string(name) + ": " + fault.what());
  }
}

Value SchemasOf(const Value& written) {
  const Value groups = written["groups"], events = written["events"], schemas = Value::Array();
  for (const auto [name, own] : events.Members()) {
    const Value fields = Value::Array();
    AddFields(fields, groups["every"], {});
    AddFields(fields, own, groups);
    schemas.Append(WithFingerprint(name, fields));
  }
  return schemas;
}

}  // namespace

// The game encodes its events with the schemas. The server decodes them, and requires the ticket that the
// game gets here.
void PackSchemas(Packing& packing) {
  const std::string source = "analytics/Schemas.json", config = "streaming/GlobalConfig.txt";
  if (packing.Files("analytics").empty()) return;
  const std::string forGame = "Resources/Data/SchemaFingerprints.json";
  packing.Make(forGame, {source, config}, [&] {
    const Value schemas = SchemasOf(packing.Parse(source));
    const Value ticket = packing.Parse(config)["tollana"]["ticket"];
    const Value service = Value::Object({{"ticket", ticket}, {"schemas", schemas}});
    return Packing::Outputs{{forGame, Json::Writer::Write(schemas, false)},
                            {"Data/server/EventService.json", Json::Writer::Write(service, false)}};
  });
}
