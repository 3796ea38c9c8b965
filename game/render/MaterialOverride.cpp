#include "game/render/MaterialOverride.h"

#include "game/cellar/Fields.h"
#include "game/render/Body.h"

namespace {

const Json::Registered<MaterialOverride> registered;

bool Picks(const MaterialOverrideOptions& rule, const Material& material) {
  const std::string name = LowerCase(material.Name()), text = LowerCase(rule.overrideMaterialName);
  switch (rule.overrideSearch) {
    case MaterialOverrideSearch::Exact:
      return name == text;
    case MaterialOverrideSearch::Contains:
      return name.find(text) != name.npos;
    case MaterialOverrideSearch::StartsWith:
      return name.starts_with(text);
    case MaterialOverrideSearch::EndsWith:
      return name.ends_with(text);
    case MaterialOverrideSearch::Always:
      break;
  }
  return true;
}

void CopyProperty(const MaterialOverridePropertyElement& element, const Material& from, Material& to) {
  const PropertyName name(element.propertyId);
  switch (element.type) {
    case MaterialOverridePropertyType::Float:
      return to.SetFloat(name, from.Float(name));
    case MaterialOverridePropertyType::Vector4:
    case MaterialOverridePropertyType::Color:
      return to.SetVector(name, from.Vector(name));
    case MaterialOverridePropertyType::Texture:
      return to.SetTexture(name, from.TextureOf(name));
    case MaterialOverridePropertyType::Int:
      return to.SetInt(name, from.Int(name));
  }
}

void Apply(const MaterialOverrideOptions& rule, Material& material) {
  const Material& given = *rule.overrideMaterial;
  if (rule.overrideFunction == MaterialOverrideFunction::Replace) {
    material = given;
    return;
  }
  if (given.UsedShader()) material.SetShader(given.UsedShader());
  for (const MaterialOverridePropertyElement& element : rule.overrideProperties) {
    const bool isWanted = element.overrideProperty || !material.Has(element.propertyId);
    if (isWanted && given.Has(element.propertyId)) CopyProperty(element, given, material);
  }
}

}  // namespace

void MaterialOverridePropertyElement::Describe(Type<MaterialOverridePropertyElement>& type) {
  JSON_FIELDS(MaterialOverridePropertyElement, propertyId, type, overrideProperty);
}

void MaterialOverrideOptions::Describe(Type<MaterialOverrideOptions>& type) {
  JSON_FIELDS(MaterialOverrideOptions, overrideSearch, overrideFunction, overrideMaterialName,
              overrideMaterial, overrideProperties);
}

void MaterialOverride::Describe(Type<MaterialOverride>& type) {
  type.Base<Component>();
  JSON_FIELDS(MaterialOverride, overrides);
}

// Rules use the original names of the materials, whatever the rules before have changed.
void MaterialOverride::ApplyOverrides(const Object& figure) const {
  for (const Ref<Renderer>& renderer : Body::Of(figure)) {
    const std::vector<Ref<Material>>& shared = renderer->SharedMaterials();
    for (const MaterialOverrideOptions& rule : overrides) {
      for (int32_t slot = 0; slot < std::ssize(shared); ++slot) {
        if (rule.overrideMaterial && shared[slot] && Picks(rule, *shared[slot]))
          Apply(rule, *renderer->OwnMaterial(slot));
      }
    }
  }
}
