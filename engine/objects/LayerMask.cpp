#include "engine/objects/LayerMask.h"

void Json::FieldOf<LayerMask>::Read(LayerMask& field, const Value& value, Reading& reading) {
  if (value.IsInteger()) {
    field.bits = static_cast<uint32_t>(value.AsLong());
    return;
  }
  if (!value.IsArray()) return reading.Problem("a list of layers is expected");
  field.bits = 0;
  for (const Value name : value.Elements()) {
    const std::optional<int32_t> layer = Layers::Find(name.View());
    if (!layer) reading.Problem("there is no layer \"" + name.Text() + "\"");
    if (layer) field.bits |= Layers::Mask(*layer);
  }
}
