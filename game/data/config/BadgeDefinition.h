#pragma once

#include "game/cellar/Fields.h"

// The counter on a button: what it counts, when it appears and how the number is written.
struct BadgeDefinition {
  struct Input {
    std::string type;  // of a class called XBadgeInput
    Json::Value args;
  };
  // Text ids for counts that are below, within and above the range.
  struct OutputFormat {
    TextId lowCap{"tf_badge_lowCap"};
    TextId inRange{"tf_badge_inRange"};
    TextId highCap{"tf_badge_highCap"};
    static void Describe(Type<OutputFormat>& type);
  };
  struct Range {
    int32_t min = std::numeric_limits<int32_t>::min();
    int32_t max = std::numeric_limits<int32_t>::max();
    static void Describe(Type<Range>& type);
  };

  std::vector<Input> inputs;
  bool enabled = true;
  OutputFormat outputFormat;
  Range outputValueRange;
  Range enabledRange;

  static void Describe(Type<BadgeDefinition>& type);
};

// Inputs are written as an object: {"Missions": arguments}.
template <>
struct Json::FieldOf<std::vector<BadgeDefinition::Input>> : PlainField<std::vector<BadgeDefinition::Input>> {
  static void Read(std::vector<BadgeDefinition::Input>& inputs, const Value& value, Reading& reading);
  static Value Write(const std::vector<BadgeDefinition::Input>& inputs);
};
