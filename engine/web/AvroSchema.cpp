#include "engine/web/AvroSchema.h"

#include <avro.h>

namespace {

void Check(int failure) {
  if (failure != 0) throw std::invalid_argument(avro_strerror());
}

std::string Quoted(const std::string& name) {
  return '"' + name + '"';
}

std::string PlainType(avro_schema_t schema) {
  const std::string name = avro_schema_type_name(schema);
  if (!is_avro_primitive(schema)) throw std::invalid_argument(name + " is no plain type");
  return Quoted(name);
}

// An empty record of a schema.
class Record {
 public:
  explicit Record(avro_schema_t schema) {
    avro_value_iface_t* kind = avro_generic_class_from_schema(schema);
    Check(kind ? 0 : EINVAL);
    const int failure = avro_generic_value_new(kind, &value);
    avro_value_iface_decref(kind);  // the value keeps it
    Check(failure);
  }
  ~Record() { avro_value_decref(&value); }
  Record(const Record&) = delete;

  avro_value_t value;
};

void Set(avro_value_t& field, const std::string& name, const Json::Value& value) {
  const avro_type_t type = avro_value_get_type(&field);
  if (type == AVRO_STRING && value.IsString()) {
    const std::string text = value.Text();
    return Check(avro_value_set_string_len(&field, text.c_str(), text.size() + 1));
  }
  if (type == AVRO_INT32 && value.IsInt()) return Check(avro_value_set_int(&field, value.AsInt()));
  if (type == AVRO_INT64 && (value.IsInt() || value.IsLong())) {
    return Check(avro_value_set_long(&field, value.AsLong()));
  }
  if (type == AVRO_FLOAT && value.IsFloat()) return Check(avro_value_set_float(&field, value.AsFloat()));
  if (type == AVRO_BOOLEAN && value.IsBoolean())
    return Check(avro_value_set_boolean(&field, value.AsBoolean()));
  throw std::invalid_argument("The value of " + name + " is no " +
                              avro_schema_type_name(avro_value_get_schema(&field)));
}

}  // namespace

AvroSchema::AvroSchema(std::string_view json) {
  avro_schema_t schema = nullptr;
  Check(avro_schema_from_json_length(json.data(), json.size(), &schema));
  _schema.reset(schema, &avro_schema_decref);
}

std::vector<std::string> AvroSchema::FieldNames() const {
  std::vector<std::string> names;
  const size_t count = is_avro_record(_schema.get()) ? avro_schema_record_size(_schema.get()) : 0;
  for (size_t i = 0; i < count; ++i) names.push_back(avro_schema_record_field_name(_schema.get(), i));
  return names;
}

// The library has neither this form nor the fingerprint.
std::string AvroSchema::CanonicalForm() const {
  const avro_schema_t schema = _schema.get();
  if (!is_avro_record(schema)) return PlainType(schema);
  std::string fields;
  for (const std::string& name : FieldNames()) {
    if (!fields.empty()) fields += ',';
    fields += R"({"name":)" + Quoted(name) + R"(,"type":)" +
              PlainType(avro_schema_record_field_get(schema, name.c_str())) + '}';
  }
  const char* space = avro_schema_namespace(schema);
  const std::string fullName = (space && *space ? std::string(space) + '.' : "") + avro_schema_name(schema);
  return R"({"name":)" + Quoted(fullName) + R"(,"type":"record","fields":[)" + fields + "]}";
}

int64_t AvroSchema::Fingerprint() const {
  constexpr uint64_t polynomial = 0xc15d213aa4d7a795;
  uint64_t print = polynomial;
  for (const uint8_t byte : CanonicalForm()) {
    print ^= byte;
    for (int bit = 0; bit < 8; ++bit) print = (print >> 1) ^ (print & 1 ? polynomial : 0);
  }
  return static_cast<int64_t>(print);
}

std::string AvroSchema::Encode(const Json::Value& members) const {
  if (!is_avro_record(_schema.get())) throw std::invalid_argument("The schema is no record");
  Record record(_schema.get());
  for (const std::string& name : FieldNames()) {
    avro_value_t field;
    Check(avro_value_get_by_name(&record.value, name.c_str(), &field, nullptr));
    Set(field, name, members[name]);
  }
  size_t size = 0;
  Check(avro_value_sizeof(&record.value, &size));
  std::string bytes(size, '\0');
  const avro_writer_t writer = avro_writer_memory(bytes.data(), static_cast<int64_t>(size));
  const int failure = avro_value_write(writer, &record.value);
  avro_writer_free(writer);
  Check(failure);
  return bytes;
}
