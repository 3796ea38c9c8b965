#pragma once

#include "engine/objects/Object.h"

class Material;

JSON_ENUM(MaterialOverrideSearch, Exact, Contains, StartsWith, EndsWith, Always);
JSON_ENUM(MaterialOverrideFunction, Combine, Replace);
JSON_ENUM(MaterialOverridePropertyType, Float, Vector4, Color, Texture, Int);

struct MaterialOverridePropertyElement {
  static void Describe(Type<MaterialOverridePropertyElement>& type);

  std::string propertyId;
  MaterialOverridePropertyType type = MaterialOverridePropertyType::Float;
  bool overrideProperty = false;  // even if the figure's material has its own value
};

// Selects materials by name, ignoring case, and replaces them or changes their shader and properties.
struct MaterialOverrideOptions {
  static void Describe(Type<MaterialOverrideOptions>& type);

  MaterialOverrideSearch overrideSearch = MaterialOverrideSearch::Exact;
  MaterialOverrideFunction overrideFunction = MaterialOverrideFunction::Combine;
  std::string overrideMaterialName;
  Ref<Material> overrideMaterial;
  std::vector<MaterialOverridePropertyElement> overrideProperties;
};

// For the root of a look's layout: the rules that change a figure's materials. Only its own copies change.
class MaterialOverride final : public Component {
 public:
  static void Describe(Type<MaterialOverride>& type);

  std::vector<MaterialOverrideOptions> overrides;

  void ApplyOverrides(const Object& figure) const;
};
