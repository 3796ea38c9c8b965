#include "game/data/config/BadgeDefinition.h"

void BadgeDefinition::OutputFormat::Describe(Type<OutputFormat>& type) {
  JSON_FIELDS(OutputFormat, lowCap, inRange, highCap);
}

void BadgeDefinition::Range::Describe(Type<Range>& type) {
  JSON_FIELDS(Range, min, max);
}

void BadgeDefinition::Describe(Type<BadgeDefinition>& type) {
  JSON_FIELDS(BadgeDefinition, inputs, enabled, outputFormat, outputValueRange, enabledRange);
}

void Json::FieldOf<std::vector<BadgeDefinition::Input>>::Read(std::vector<BadgeDefinition::Input>& inputs,
                                                              const Value& value, Reading&) {
  inputs.clear();
  for (const auto [name, args] : value.Members()) inputs.push_back({std::string(name), args});
}

Json::Value Json::FieldOf<std::vector<BadgeDefinition::Input>>::Write(
    const std::vector<BadgeDefinition::Input>& inputs) {
  Value value = Value::Object();
  for (const BadgeDefinition::Input& input : inputs) value.SetItem(input.type, input.args);
  return value;
}
