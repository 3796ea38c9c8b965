#include "engine/drawing/DrawList.h"

#include <bit>

namespace {

// In the order of being shown; null where one was hidden since the last tidying.
struct Drawables {
  std::vector<Drawable*> all;
  bool holes = false;
  int collecting = 0;
};

Drawables& Known() {
  static auto* drawables = new Drawables;
  return *drawables;
}

// Grows with the number, also below 0.
uint32_t Sortable(float number) {
  const uint32_t bits = std::bit_cast<uint32_t>(number);
  return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

bool Mirrored(const Mat4& place) {
  return glm::dot(glm::cross(Vec3(place[0]), Vec3(place[1])), Vec3(place[2])) < 0;
}

}  // namespace

void Drawable::SetShown(bool shown) {
  if (shown == Shown()) return;
  Drawables& known = Known();
  if (shown) {
    _place = static_cast<int32_t>(known.all.size());
    known.all.push_back(this);
  } else {
    known.all[std::exchange(_place, -1)] = nullptr;
    known.holes = true;
  }
}

void Drawable::CollectAll(const Camera& camera, DrawList& list) {
  Drawables& known = Known();
  if (known.holes && known.collecting == 0) {
    std::erase(known.all, nullptr);
    for (size_t i = 0; i < known.all.size(); ++i) known.all[i]->_place = static_cast<int32_t>(i);
    known.holes = false;
  }
  ++known.collecting;
  for (size_t i = 0; i < known.all.size(); ++i) {
    if (known.all[i]) known.all[i]->Collect(camera, list);
  }
  --known.collecting;
}

void DrawList::Sort() {
  _order.clear();
  _order.reserve(_calls.size());
  for (uint32_t i = 0; i < _calls.size(); ++i) {
    const DrawCall& call = _calls[i];
    const int32_t queue = std::clamp(call.material->Queue(), 0, 0xFFFF);
    const uint32_t within = queue < FirstSorted ? call.material->Order() : ~Sortable(call.distance);
    _order.push_back({static_cast<uint64_t>(queue) << 32 | within, i});
  }
  std::ranges::sort(_order);
}

void DrawList::Run(const std::function<LightBlock(int32_t layer)>& lights, const Ref<Shader>& replacement,
                   const std::string& tag) const {
  const Material* used = nullptr;
  const Shader::Built* built = nullptr;
  int32_t pass = -1, layer = -1;
  bool bones = false, mirrored = false, plain = false;
  std::optional<LightBlock> light;

  for (const Key& key : _order) {
    const DrawCall& call = _calls[key.call];
    if (call.layer != layer) {
      layer = call.layer;
      if (const LightBlock wanted = lights(layer); wanted != light) {
        light = wanted;
        Graphics::SetBlock(1, std::as_bytes(std::span(&*light, 1)));
      }
    }
    std::optional<Material> replaced;
    const Material* material = call.material;
    if (replacement) {
      const Ref<Shader> own = material->UsedShader();
      if (!own || (!tag.empty() && own->Tag(tag) != replacement->Tag(tag))) continue;
      replaced.emplace(*material);
      replaced->SetShader(replacement);
      material = &*replaced;
    }

    const bool mirrors = Mirrored(call.place);
    for (int32_t next = 0; next < material->PassCount(); ++next) {
      const bool same = material == used && plain && !call.block && next == pass && !replacement &&
                        call.bones.empty() != bones && mirrors == mirrored;
      if (!same) {
        built = material->Use(next, !call.bones.empty(), call.block, mirrors);
        used = material;
        plain = !call.block;
        pass = next;
        bones = !call.bones.empty();
        mirrored = mirrors;
      }
      if (!built) continue;
      if (built->place) Graphics::SetUniform(*built->place, &call.place[0][0]);
      if (built->bones && bones) {
        Graphics::SetUniform(*built->bones, &call.bones[0].x, static_cast<int32_t>(call.bones.size()));
      }
      call.mesh->Draw(call.part);
    }
  }
}
