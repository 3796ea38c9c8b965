#include "engine/web/AvroSchema.h"

#include <gtest/gtest.h>

#include "json/Parser.h"

using namespace std::string_literals;

namespace {

TEST(AvroSchema, TheFingerprintIsThatOfTheCanonicalForm) {
  EXPECT_EQ(AvroSchema(R"("null")").Fingerprint(), 7195948357588979594);
  EXPECT_EQ(AvroSchema(R"({"type": "string"})").Fingerprint(), -8142146995180207161);
  const AvroSchema loose(R"({"fields": [{"type": "string", "name": "event_name", "doc": "which"},
                                        {"name": "ftue_step", "type": {"type": "string"}},
                                        {"name": "event_time_abs", "type": "long"}],
                             "type": "record", "name": "ftue"})");
  EXPECT_EQ(loose.Fingerprint(), -3094598383737852878);
  EXPECT_THROW(AvroSchema("{"), std::invalid_argument);
}

TEST(AvroSchema, AValueMustBeOfItsFieldsKind) {
  const AvroSchema schema(R"({"type": "record", "name": "all", "fields": [
      {"name": "s", "type": "string"}, {"name": "i", "type": "int"}, {"name": "l", "type": "long"},
      {"name": "f", "type": "float"}, {"name": "b", "type": "boolean"}]})");
  const Json::Value good =
      Json::Parser::Parse(R"({"more": 1, "b": true, "f": 1.5, "l": 64, "i": -1, "s": "é"})");
  EXPECT_EQ(schema.Encode(good), "\x04\xc3\xa9\x01\x80\x01\0\0\xc0\x3f\x01"s);

  const Json::Member wrong[] = {{"s", 1}, {"s", {}}, {"i", int64_t{1}}, {"l", "1"}, {"f", 1}, {"b", 1}};
  for (const auto& [field, value] : wrong) {
    const Json::Value bad = Json::Factory::Clone(good);
    bad.SetItem(field, value);
    EXPECT_THROW(schema.Encode(bad), std::invalid_argument) << field;
  }
}

}  // namespace
