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
  bool overrideProperty = false;  // also where the figure's material has a value of its own
};

// Picks materials by their names, whatever the case, and replaces them or takes over shader and properties.
struct MaterialOverrideOptions {
  static void Describe(Type<MaterialOverrideOptions>& type);

  MaterialOverrideSearch overrideSearch = MaterialOverrideSearch::Exact;
  MaterialOverrideFunction overrideFunction = MaterialOverrideFunction::Combine;
  std::string overrideMaterialName;
  Ref<Material> overrideMaterial;
  std::vector<MaterialOverridePropertyElement> overrideProperties;
};

// On the root of a look's layout: the rules that change a figure's materials. Only the figure's own copies of
// them are ever touched.
class MaterialOverride final : public Component {
 public:
  static void Describe(Type<MaterialOverride>& type);

  std::vector<MaterialOverrideOptions> overrides;

  void ApplyOverrides(const Object& figure) const;
};
