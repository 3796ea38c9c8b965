#include "game/data/config/IntRGBColor.h"

IntRGBColor IntRGBColor::JsonToIntRGBColor(const Json::Value& value) {
  return {value["R"].AsInt(), value["G"].AsInt(), value["B"].AsInt(),
          value["A"].IsInt() ? value["A"].AsInt() : 255};
}

Json::Value IntRGBColor::IntRGBColorToJson(const IntRGBColor& color) {
  const auto byte = [](float channel) { return TruncateToInt(channel * 255); };
  return Json::Value::Object({{"R", byte(color.r)}, {"G", byte(color.g)}, {"B", byte(color.b)}});
}

void Json::FieldOf<IntRGBColor>::Read(IntRGBColor& color, const Value& value, Reading& reading) {
  if (!value.IsObject())
    return reading.Problem("a color such as {\"R\": 255, \"G\": 128, \"B\": 0} is expected");
  color = IntRGBColor::JsonToIntRGBColor(value);
}
