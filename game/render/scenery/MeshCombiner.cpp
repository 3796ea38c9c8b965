#include "game/render/scenery/MeshCombiner.h"

#include "engine/drawing/MeshJoiner.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/World.h"
#include "game/render/ImmediateModeRendering.h"

namespace {

constexpr size_t mostVertices = 65535;  // of a combined mesh

// One material slot of one object.
struct MeshPart {
  Ref<MeshRenderer> renderer;
  Ref<Mesh> mesh;
  int32_t subMeshIndex;
  Ref<Material> material;
  Mat4 transform;
  bool castsShadows;
  int32_t layer;

  Vec2 GetPosition() const { return {transform[3].x, transform[3].z}; }
};

// Parts that look the same and, if cells matter, are in the same cell.
struct GroupName {
  uint32_t material;
  bool castsShadows;
  int32_t layer, cell;
  auto operator<=>(const GroupName&) const = default;
};
using Groups = std::map<GroupName, std::vector<MeshPart>>;

// How long a routine may work before it waits for the next frame.
class TimeBudget {
 public:
  bool Spent() {
    const Clock now = Wall::now();
    if (now - _began < std::chrono::microseconds(33333)) return false;
    _began = now;
    return true;
  }

 private:
  using Wall = std::chrono::steady_clock;
  using Clock = Wall::time_point;
  Clock _began = Wall::now();
};

std::vector<Ref<MeshRenderer>> RenderersToCombine(int32_t options, const std::string& tag) {
  if (!(options & MeshCombiner::OnlyStaticMeshes)) return World::FindAll<MeshRenderer>();
  std::vector<Ref<MeshRenderer>> found;
  for (const Ref<Object>& object : Object::FindAllWithTag(tag)) {
    for (const Ref<MeshRenderer>& renderer : object->GetAllInTree<MeshRenderer>()) {
      if (std::ranges::find(found, renderer) == found.end()) found.push_back(renderer);
    }
  }
  return found;
}

// Renderers with properties of their own cannot be merged.
bool CanCombine(const MeshRenderer& renderer) {
  const Ref<Mesh> mesh = renderer.SharedMesh();
  return mesh && renderer.On() && renderer.Block().Empty() &&
         static_cast<int32_t>(renderer.SharedMaterials().size()) >= mesh->PartCount() &&
         std::ranges::all_of(renderer.SharedMaterials(),
                             [](const Ref<Material>& material) { return material != nullptr; });
}

void Cut(MeshRenderer& renderer, Groups& groups) {
  const std::vector<Ref<Material>>& materials = renderer.SharedMaterials();
  const int32_t layer = renderer.Owner().Layer();
  for (int32_t slot = 0; slot < static_cast<int32_t>(materials.size()); ++slot) {
    groups[{materials[slot]->Order(), renderer.castsShadows, layer, 0}].push_back(
        {&renderer, renderer.SharedMesh(), std::min(slot, renderer.SharedMesh()->PartCount() - 1),
         materials[slot], renderer.Owner().LocalToWorld(), renderer.castsShadows, layer});
  }
}

Groups CutIntoCells(const Groups& groups) {
  Vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (const auto& [name, parts] : groups) {
    for (const MeshPart& part : parts) {
      low = Min(low, part.GetPosition());
      high = Max(high, part.GetPosition());
    }
  }
  // Slightly larger, because an area does not include its far edges.
  const Vec2 size = (high - low) * 1.001f + Vec2(1);
  Groups cells;
  for (const auto& [name, parts] : groups) {
    Quadtree<MeshPart> tree({low.x, low.y, size.x, size.y});
    for (const MeshPart& part : parts) tree.Insert(part);
    tree.Foreach([&, name = name](int32_t cell, const MeshPart& part) mutable {
      name.cell = cell;
      cells[name].push_back(part);
    });
  }
  return cells;
}

// Merging would only copy such a mesh.
bool IsAlone(const std::vector<MeshPart>& parts) {
  return parts.size() == 1 && parts.front().renderer->SharedMaterials().size() == 1;
}

Ref<Object> Show(std::unique_ptr<Mesh> mesh, const MeshPart& as) {
  const Ref<Object> object = Object::Create("Combined " + as.material->Name());
  object->SetActive(false);
  object->SetLayer(as.layer);
  auto& renderer = object->Add<MeshRenderer>();
  renderer.SetSharedMaterials({as.material});
  renderer.castsShadows = as.castsShadows;
  renderer.SetOwnMesh(std::move(mesh));
  return object;
}

void CombineGroup(const std::vector<MeshPart>& parts, std::vector<Ref<Object>>& combined) {
  MeshJoiner joiner;
  for (const MeshPart& part : parts) {
    if (joiner.VertexCount() > 0 && joiner.VertexCount() + part.mesh->Positions().size() > mostVertices)
      combined.push_back(Show(joiner.Take(), part));
    joiner.Add(*part.mesh, part.subMeshIndex, part.transform);
  }
  combined.push_back(Show(joiner.Take(), parts.front()));
}

}  // namespace

// The new meshes appear in the same frame in which the old ones disappear.
Routine MeshCombiner::Combine(int32_t options, std::string staticMeshTag) {
  co_yield 0;
  TimeBudget budget;
  Groups groups;
  for (const Ref<MeshRenderer>& renderer : RenderersToCombine(options, staticMeshTag)) {
    if (CanCombine(*renderer)) Cut(*renderer, groups);
  }
  if (options & CombineNearObjects) groups = CutIntoCells(groups);
  std::erase_if(groups, [](const auto& group) { return IsAlone(group.second); });

  std::vector<Ref<Object>> combined;
  std::vector<Ref<MeshRenderer>> replaced;
  float done = 0;
  for (const auto& [name, parts] : groups) {
    CombineGroup(parts, combined);
    for (const MeshPart& part : parts) replaced.push_back(part.renderer);
    done += 1 / static_cast<float>(groups.size());
    if (budget.Spent()) co_yield std::min(done, 0.99f);
  }

  for (const Ref<MeshRenderer>& renderer : replaced) {
    if (!renderer) continue;  // already destroyed: it had more than one slot
    if (options & DestroyOldMeshes) {
      Object::Destroy(Ref<Component>(renderer));
    } else {
      renderer->SetEnabled(false);
    }
  }
  for (const Ref<Object>& object : combined) object->SetActive(true);
  co_yield 1;
}

void MeshCombiner::DrawCell(const Rect& cell, int32_t depth, ImmediateModeRendering& lines) {
  constexpr Color colors[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {0, 1, 1}, {1, 0, 1}, {1, 1, 0}};
  const auto height = static_cast<float>(depth);
  const Vec3 corners[] = {{cell.x, height, cell.y},
                          {cell.x, height, cell.y + cell.h},
                          {cell.x + cell.w, height, cell.y + cell.h},
                          {cell.x + cell.w, height, cell.y}};
  for (size_t i = 0; i < std::size(corners); ++i)
    lines.AddLine(corners[i], corners[(i + 1) % std::size(corners)], colors[depth % std::size(colors)]);
}
