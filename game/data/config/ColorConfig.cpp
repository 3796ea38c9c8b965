#include "game/data/config/ColorConfig.h"

#include "game/cellar/Fields.h"

namespace {

// Unlike JsonToIntRGBColor, this accepts any kind of number or text for the alpha.
Color ReadColor(const Json::Value& value) {
  IntRGBColor color = IntRGBColor::JsonToIntRGBColor(value);
  if (!value["A"].IsNull()) color.SetA(value["A"].AsInt());
  return color;
}

Json::Value WriteColor(const Color& color) {
  IntRGBColor bytes;
  bytes.Set(color.r, color.g, color.b, color.a);
  const Json::Value value = IntRGBColor::IntRGBColorToJson(bytes);
  value.SetItem("A", TruncateToInt(color.a * 255));
  return value;
}

}  // namespace

void ColorConfig::Parse(const Json::Value& value) {
  Name = value["Name"].Text();
  NameLower = LowerCase(Name);
  Gradient = value["Gradient"].AsBoolean();
  MainColor = ReadColor(value["MainColor"]);
  SubColor = ReadColor(value["SubColor"]);
}

Json::Value ColorConfig::ToJson() const {
  return Json::Value::Object({{"Name", Name},
                              {"Gradient", Gradient},
                              {"MainColor", WriteColor(MainColor)},
                              {"SubColor", WriteColor(SubColor)}});
}

void Json::FieldOf<ColorConfig>::Read(ColorConfig& config, const Value& value, Reading& reading) {
  if (!value["Name"].IsString()) return reading.Problem("a color needs a \"Name\"");
  config.Parse(value);
}
