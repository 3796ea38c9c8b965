#include <cairo.h>
#include <librsvg/rsvg.h>

#include "engine/drawing/Image.h"
#include "json/Parser.h"
#include "json/Text.h"
#include "json/Writer.h"
#include "tools/pack/Packing.h"

// All content/sprites/<atlas>/<sprite>.svg of a folder become one texture and its table: Atlases/<atlas>. If
// a sprite is stretched, its <svg> says which edges keep their size: data-border="left bottom right top". The
// folder's aliases.json gives sprites more names.
namespace {

constexpr std::string_view aliases = "/aliases.json";
constexpr int32_t scale = 2;  // pixels for each unit of the layouts
constexpr int32_t gap = 4;    // between sprites, filled with their own edges
constexpr int32_t sheetWidth = 2048;

struct Drawn {
  std::string name;
  Image image;
  std::array<float, 4> border{};
  int32_t x = 0, y = 0;  // from the bottom left
};

std::array<float, 4> BorderOf(const std::string& svg) {
  std::array<float, 4> border{};
  constexpr std::string_view mark = "data-border=\"";
  const size_t begin = svg.find(mark);
  if (begin == svg.npos) return border;
  std::string_view text = std::string_view(svg).substr(begin + mark.size());
  text = text.substr(0, text.find('"'));
  for (float& side : border) {
    text = Json::Trim(text);
    const size_t end = std::min(text.find(' '), text.size());
    const std::optional<float> number = Json::ParseFloat(text.substr(0, end));
    if (!number) throw std::runtime_error("data-border must be four numbers: left, bottom, right, top");
    side = *number;
    text.remove_prefix(end);
  }
  return border;
}

// If a picture is drawn small, the empty area around it is mixed in. So this gets the picture's mean color.
void PaintEmptiness(Image& image) {
  std::array<uint64_t, 3> sums{};
  uint64_t weight = 1;
  for (size_t at = 0; at < image.bytes.size(); at += 4) {
    for (size_t channel = 0; channel < 3; ++channel)
      sums[channel] += image.bytes[at + channel] * image.bytes[at + 3];
    weight += image.bytes[at + 3];
  }
  for (size_t at = 0; at < image.bytes.size(); at += 4) {
    uint8_t* pixel = &image.bytes[at];
    if (pixel[0] || pixel[1] || pixel[2] || pixel[3]) continue;
    for (size_t channel = 0; channel < 3; ++channel)
      pixel[channel] = static_cast<uint8_t>(sums[channel] / weight);
  }
}

// Converts to straight alpha. Empty pixels get the color of the nearest drawn ones, so that filtering leaves
// no dark seams.
Image FromCairo(cairo_surface_t* surface, int32_t width, int32_t height) {
  Image image(width, height);
  cairo_surface_flush(surface);
  const uint8_t* rows = cairo_image_surface_get_data(surface);
  const int stride = cairo_image_surface_get_stride(surface);
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) {
      uint32_t pixel;
      std::memcpy(&pixel, rows + static_cast<ptrdiff_t>(height - 1 - y) * stride + x * 4, 4);
      const uint32_t alpha = pixel >> 24;
      uint8_t* to = &image.bytes[(static_cast<size_t>(y) * width + x) * 4];
      for (int channel = 0; channel < 3; ++channel) {
        const uint32_t value = pixel >> (16 - channel * 8) & 255;
        to[channel] = static_cast<uint8_t>(alpha ? std::min(255u, (value * 255 + alpha / 2) / alpha) : 0);
      }
      to[3] = static_cast<uint8_t>(alpha);
    }
  }
  for (int round = 0; round < 3; ++round) {
    const Image before = image;
    const auto colored = [&](int32_t x, int32_t y) {
      const uint8_t* pixel = &before.bytes[(static_cast<size_t>(y) * width + x) * 4];
      return pixel[3] || pixel[0] || pixel[1] || pixel[2] ? pixel : nullptr;
    };
    for (int32_t y = 0; y < height; ++y) {
      for (int32_t x = 0; x < width; ++x) {
        if (colored(x, y)) continue;
        for (const auto& [dx, dy] : {std::pair(1, 0), {-1, 0}, {0, 1}, {0, -1}}) {
          if (x + dx < 0 || y + dy < 0 || x + dx >= width || y + dy >= height) continue;
          const uint8_t* near = colored(x + dx, y + dy);
          if (near) std::memcpy(&image.bytes[(static_cast<size_t>(y) * width + x) * 4], near, 3);
        }
      }
    }
  }
  PaintEmptiness(image);
  return image;
}

Drawn Draw(const Packing& packing, const std::string& file) {
  const std::string svg = packing.Read(file);
  const size_t name = file.rfind('/') + 1;
  Drawn drawn{
      .name = file.substr(name, file.rfind('.') - name), .image = DrawSvg(svg), .border = BorderOf(svg)};
  if (drawn.image.width + 2 * gap > sheetWidth)
    throw std::runtime_error("the picture is wider than an atlas");
  return drawn;
}

// Places the sprites in rows, the highest first. Returns the sheet's height.
int32_t Arrange(std::vector<Drawn>& sprites) {
  std::ranges::stable_sort(sprites, std::greater(), [](const Drawn& drawn) { return drawn.image.height; });
  int32_t x = gap, y = gap, row = 0;
  for (Drawn& drawn : sprites) {
    if (x + drawn.image.width + gap > sheetWidth) {
      x = gap;
      y += row + gap;
      row = 0;
    }
    drawn.x = x;
    drawn.y = y;
    x += drawn.image.width + gap;
    row = std::max(row, drawn.image.height);
  }
  return y + row + gap;
}

void Put(const Drawn& drawn, Image& sheet) {
  constexpr int32_t edge = gap / 2;
  const Image& image = drawn.image;
  for (int32_t y = -edge; y < image.height + edge; ++y) {
    for (int32_t x = -edge; x < image.width + edge; ++x) {
      const size_t from = (static_cast<size_t>(std::clamp(y, 0, image.height - 1)) * image.width +
                           std::clamp(x, 0, image.width - 1)) *
                          4;
      const size_t to = (static_cast<size_t>(drawn.y + y) * sheet.width + drawn.x + x) * 4;
      std::memcpy(&sheet.bytes[to], &image.bytes[from], 4);
    }
  }
}

Packing::Outputs MakeAtlas(Packing& packing, const std::string& atlas,
                           const std::vector<std::string>& files) {
  std::vector<Drawn> sprites;
  Json::Value otherNames;
  for (const std::string& file : files) {
    try {
      if (file.ends_with(aliases)) {
        otherNames = packing.Parse(file);
        continue;
      }
      sprites.push_back(Draw(packing, file));
    } catch (const std::exception& problem) {
      packing.Problem(file, problem.what());  // the atlas is made without it
    }
  }
  const int32_t height = Arrange(sprites);
  Image sheet(sheetWidth, height);
  const Json::Value table = Json::Value::Object();
  std::ranges::sort(sprites, {}, &Drawn::name);
  for (const Drawn& drawn : sprites) {
    Put(drawn, sheet);
    const Json::Value entry = Json::Value::Array({drawn.x, drawn.y, drawn.image.width, drawn.image.height});
    if (drawn.border != std::array<float, 4>{}) {
      for (const float side : drawn.border) entry.Append(side * scale);
    }
    table.SetItem(drawn.name, entry);
  }
  for (const auto [alias, name] : otherNames.Members()) {
    if (!table.Has(name.View())) {
      packing.Problem("sprites/" + atlas + std::string(aliases),
                      "there is no sprite \"" + name.Text() + "\"");
    } else if (!table.Has(alias)) {
      table.SetItem(alias, table[name.View()]);
    }
  }
  const std::string path = "Atlases/" + atlas;
  const Json::Value file = Json::Value::Object({{"texture", path}, {"scale", scale}, {"sprites", table}});
  return {{"Resources/" + path + ".png", sheet.ToPng()},
          {"Resources/" + path + ".atlas.json", Json::Writer::Write(file)}};
}

}  // namespace

Image DrawSvg(const std::string& svg) {
  GError* problem = nullptr;
  const std::unique_ptr<RsvgHandle, void (*)(void*)> handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &problem),
      g_object_unref);
  const auto check = [&](bool fine) {
    if (fine) return;
    const std::string text = problem ? problem->message : "the picture has no width and height";
    g_clear_error(&problem);
    throw std::runtime_error(text);
  };
  check(handle != nullptr);
  double width = 0, height = 0;
  check(rsvg_handle_get_intrinsic_size_in_pixels(handle.get(), &width, &height));
  const auto pixelsWide = static_cast<int32_t>(std::ceil(width * scale));
  const auto pixelsHigh = static_cast<int32_t>(std::ceil(height * scale));

  const std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)> surface(
      cairo_image_surface_create(CAIRO_FORMAT_ARGB32, pixelsWide, pixelsHigh), cairo_surface_destroy);
  const std::unique_ptr<cairo_t, void (*)(cairo_t*)> pen(cairo_create(surface.get()), cairo_destroy);
  const RsvgRectangle whole{0, 0, static_cast<double>(pixelsWide), static_cast<double>(pixelsHigh)};
  check(rsvg_handle_render_document(handle.get(), pen.get(), &whole, &problem));
  return FromCairo(surface.get(), pixelsWide, pixelsHigh);
}

void PackSprites(Packing& packing) {
  std::map<std::string, std::vector<std::string>> atlases;
  for (const std::string& file : packing.Files("sprites")) {
    const size_t begin = file.find('/') + 1, end = file.find('/', begin);
    if (end == file.npos || !(file.ends_with(".svg") || file.ends_with(aliases))) {
      packing.Problem(file, "sprites are .svg files in a folder named after their atlas");
    } else {
      atlases[file.substr(begin, end - begin)].push_back(file);
    }
  }
  for (const auto& [atlas, files] : atlases) {
    packing.Make("atlas " + atlas, files,
                 [&, &atlas = atlas, &files = files] { return MakeAtlas(packing, atlas, files); });
  }
}
