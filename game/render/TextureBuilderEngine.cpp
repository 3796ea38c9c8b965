#include "game/render/TextureBuilderEngine.h"

#include "engine/drawing/Material.h"

std::unique_ptr<Texture> TextureBuilderEngine::BuildTexture(
    const CombinedTextureDescriptor& descriptor) const {
  Material material(Shader::Find("Vantor/Rendering/TextureCombine"));
  for (size_t i = 0; i < descriptor.textures.size(); ++i) {
    const Ref<Texture>& texture = descriptor.textures[i];
    material.SetTexture("_Texture" + std::to_string(i), texture ? texture : Texture::Plain("clear"));
    material.SetColor("_Color" + std::to_string(i), descriptor.colors[i]);
  }
  FullScreen::Draw(*Texture::Plain("clear"), &_renderBuffer, material);
  return std::make_unique<Texture>(_renderBuffer.ReadImage(), _mipmappingEnabled);
}
