#include "engine/drawing/Image.h"

#include <filesystem>
#include <fstream>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

Image::Image(int32_t width, int32_t height, Color fill) : width(width), height(height) {
  bytes.resize(static_cast<size_t>(width) * height * 4);
  if (fill == Color{0, 0, 0, 0}) return;
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) Set(x, y, fill);
  }
}

Color Image::At(int32_t x, int32_t y) const {
  if (x < 0 || y < 0 || x >= width || y >= height) return {0, 0, 0, 0};
  const uint8_t* pixel = &bytes[(static_cast<size_t>(y) * width + x) * 4];
  return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
}

void Image::Set(int32_t x, int32_t y, Color color) {
  const Color32 pixel = color;
  std::memcpy(&bytes.at((static_cast<size_t>(y) * width + x) * 4), &pixel, sizeof pixel);
}

std::optional<Image> Image::FromPng(std::string_view file) {
  constexpr int32_t largest = 16384;
  const auto* data = reinterpret_cast<const stbi_uc*>(file.data());
  const int size = static_cast<int>(file.size());
  int width = 0, height = 0, channels = 0;
  if (!stbi_info_from_memory(data, size, &width, &height, &channels) || width > largest || height > largest) {
    return std::nullopt;
  }
  stbi_uc* pixels = stbi_load_from_memory(data, size, &width, &height, &channels, 4);
  if (!pixels) return std::nullopt;
  Image image(width, height);
  const size_t row = static_cast<size_t>(width) * 4;
  for (int32_t y = 0; y < height; ++y) {
    std::memcpy(&image.bytes[row * y], pixels + row * (height - 1 - y), row);
  }
  stbi_image_free(pixels);
  return image;
}

std::string Image::ToPng(bool withAlpha) const {
  const int channels = withAlpha ? 4 : 3;
  std::vector<uint8_t> rows(static_cast<size_t>(width) * height * channels);
  uint8_t* to = rows.data();
  for (int32_t y = height - 1; y >= 0; --y) {
    const uint8_t* from = &bytes[static_cast<size_t>(y) * width * 4];
    for (int32_t x = 0; x < width; ++x, from += 4, to += channels) std::memcpy(to, from, channels);
  }
  std::string file;
  const auto append = [](void* context, void* data, int size) {
    static_cast<std::string*>(context)->append(static_cast<const char*>(data), size);
  };
  stbi_write_png_to_func(append, &file, width, height, channels, rows.data(), width * channels);
  return file;
}

bool Image::SavePng(const std::string& path, bool withAlpha) const {
  // Programs that wait for the file must never find half of it.
  const std::string unfinished = path + ".part";
  const std::string file = ToPng(withAlpha);
  std::ofstream out(unfinished, std::ios::binary);
  out.write(file.data(), static_cast<std::streamsize>(file.size()));
  out.close();
  std::error_code failed;
  if (out) std::filesystem::rename(unfinished, path, failed);
  return out && !failed;
}
