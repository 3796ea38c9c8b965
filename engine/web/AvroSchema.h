#pragma once

#include "json/Value.h"

struct avro_obj_t;

// The shape of a value in the Apache Avro encoding: a plain type, or a record of plain types. What does not
// fit throws std::invalid_argument.
class AvroSchema {
 public:
  explicit AvroSchema(std::string_view json);

  int64_t Fingerprint() const;  // CRC-64-AVRO of the Parsing Canonical Form
  std::vector<std::string> FieldNames() const;
  // Encodes an object's members as the record. Members that are not among its fields are ignored. An int is
  // accepted for a long.
  std::string Encode(const Json::Value& members) const;

 private:
  std::string CanonicalForm() const;

  std::shared_ptr<avro_obj_t> _schema;
};
