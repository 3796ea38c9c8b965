#include "engine/drawing/DrawList.h"

#include <bit>

namespace {

// In the order in which they were shown; null where one was hidden since the last CloseHoles.
struct Drawables {
  std::vector<Drawable*> all;
  size_t holes = 0;
  int collecting = 0;
};

Drawables& Known() {
  static auto* drawables = new Drawables;
  return *drawables;
}

// Sorts like the number, even below 0.
uint32_t Sortable(float number) {
  const uint32_t bits = std::bit_cast<uint32_t>(number);
  return bits & 0x80000000u ? ~bits : bits | 0x80000000u;
}

// 48 bits. Equal meshes with the same material stay together, for a single call. Those with bones come last:
// without a graphics card, their many vertices are placed while other things are still being painted.
uint64_t SolidOrder(const DrawCall& call) {
  const Vec3 size = call.mesh->LocalBounds().Size();
  const uint64_t doublings =
      call.bones.empty() ? std::bit_width(static_cast<uint32_t>(std::clamp(size.x + size.z, 0.0f, 4096.0f)))
                         : 15;
  return doublings << 44 | (call.material->Order() & 0x3FFFFFull) << 22 | (call.mesh->Order() & 0x3FFFFF);
}

bool Mirrored(const Mat4& place) {
  return glm::dot(glm::cross(Vec3(place[0]), Vec3(place[1])), Vec3(place[2])) < 0;
}

}  // namespace

void Drawable::SetShown(bool shown) {
  if (shown == Shown()) return;
  Drawables& known = Known();
  if (shown) {
    if (known.holes > known.all.size() / 2) CloseHoles();  // a game without a window never collects
    _place = static_cast<int32_t>(known.all.size());
    known.all.push_back(this);
  } else {
    known.all[std::exchange(_place, -1)] = nullptr;
    ++known.holes;
  }
}

void Drawable::CloseHoles() {
  Drawables& known = Known();
  if (known.holes == 0 || known.collecting > 0) return;
  std::erase(known.all, nullptr);
  for (size_t i = 0; i < known.all.size(); ++i) known.all[i]->_place = static_cast<int32_t>(i);
  known.holes = 0;
}

void Drawable::CollectAll(const Camera& camera, DrawList& list) {
  Drawables& known = Known();
  CloseHoles();
  ++known.collecting;
  for (size_t i = 0; i < known.all.size(); ++i) {
    if (known.all[i]) known.all[i]->Collect(camera, list);
  }
  --known.collecting;
}

void DrawList::Place(size_t first, const ScreenPlace& place) {
  for (size_t i = first; i < _calls.size(); ++i) {
    _calls[i].onScreen.window = place.window;
    if (_calls[i].material->Queue() <= Unplaced) _calls[i].onScreen.queue = place.queue;
  }
}

size_t DrawList::Triangles() const {
  size_t count = 0;
  for (const DrawCall& call : _calls)
    count += call.mesh->Triangles(std::min(call.part, call.mesh->PartCount() - 1)).size() / 3;
  return count;
}

void DrawList::MarkStencil() {
  for (DrawCall& call : _calls) call.marksStencil = true;
}

void DrawList::MoveTo(DrawList& other, const std::function<bool(const DrawCall&)>& goes) {
  std::erase_if(_calls, [&](const DrawCall& call) {
    if (!goes(call)) return false;
    other.Add(call);
    return true;
  });
}

void DrawList::Sort() {
  _order.clear();
  _order.reserve(_calls.size());
  for (uint32_t i = 0; i < _calls.size(); ++i) {
    const DrawCall& call = _calls[i];
    const uint64_t queue = std::max(call.onScreen.queue.value_or(call.material->Queue()), 0);
    const uint64_t order = queue < FirstSorted ? queue << 48 | SolidOrder(call)
                                               : 1ull << 63 | queue << 32 | ~Sortable(call.distance);
    _order.push_back({order, i});
  }
  std::ranges::sort(_order);
}

// How many calls from this one on differ only in their place.
size_t DrawList::CountEqual(size_t first) const {
  const DrawCall& call = _calls[_order[first].call];
  if (call.block || !call.bones.empty() || call.onScreen.window) return 1;
  const bool mirrored = Mirrored(call.place);
  size_t next = first + 1;
  for (; next < _order.size() && next - first < Shader::MostPlaces; ++next) {
    const DrawCall& other = _calls[_order[next].call];
    if (other.mesh != call.mesh || other.part != call.part || other.material != call.material ||
        other.block || !other.bones.empty() || other.onScreen.window || other.layer != call.layer ||
        Mirrored(other.place) != mirrored) {
      break;
    }
  }
  return next - first;
}

void DrawList::Run(const Mat4& worldToView, const std::function<LightBlock(int32_t layer)>& lights,
                   const Ref<Shader>& replacement, const std::string& tag,
                   const std::function<void()>& afterFigures) const {
  const auto isFigure = [this](const Key& key) {
    const DrawCall& call = _calls[key.call];
    return call.onScreen.queue && call.material->Queue() < FirstSorted;
  };
  const size_t figuresEnd =
      afterFigures ? std::ranges::find_if(_order.rbegin(), _order.rend(), isFigure).base() - _order.begin()
                   : 0;
  int32_t layer = -1;
  std::optional<LightBlock> light;
  std::vector<Mat4> places;
  size_t count = 0;
  for (size_t i = 0; i < _order.size(); i += count) {
    const DrawCall& call = _calls[_order[i].call];
    count = CountEqual(i);
    if (call.layer != layer) {
      layer = call.layer;
      if (const LightBlock wanted = lights(layer); wanted != light) {
        light = wanted;
        Graphics::SetBlock(1, std::as_bytes(std::span(&*light, 1)));
        Shader::SetKeyword("LAMPLIT", light->pointPosition.front().w > 0);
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
    Shader::Variant variant = call.bones.empty() ? Shader::Variant::One : Shader::Variant::Bones;
    if (count > 1) {
      variant = Shader::Variant::Many;
      places.clear();
      for (size_t equal = 0; equal < count; ++equal) places.push_back(_calls[_order[i + equal].call].place);
      places.resize(Shader::MostPlaces);
      Graphics::SetBlock(2, std::as_bytes(std::span(places)));
    }
    if (call.onScreen.window) Graphics::SetWindow(call.onScreen.window);
    for (int32_t pass = 0; pass < material->PassCount(); ++pass) {
      const Shader::Built* built = material->Use(
          pass, variant, call.block, {Mirrored(call.place), call.ignoresDepth, call.marksStencil});
      if (!built) continue;
      if (built->place) Graphics::SetUniform(*built->place, &call.place[0][0]);
      if (built->bones) {
        Graphics::SetUniform(*built->bones, &call.bones[0].x, static_cast<int32_t>(call.bones.size()));
      }
      const Mesh& mesh = built->program.readsOutline ? call.mesh->Outline() : *call.mesh;
      if (variant == Shader::Variant::One && call.material->Queue() < FirstSorted) {
        mesh.DrawSeen(call.part, worldToView * call.place);
      } else {
        mesh.Draw(call.part, static_cast<int32_t>(count));
      }
    }
    if (call.onScreen.window) Graphics::SetWindow(std::nullopt);
    if (i + count == figuresEnd) afterFigures();
  }
}
