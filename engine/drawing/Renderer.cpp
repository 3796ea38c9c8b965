#include "engine/drawing/Renderer.h"

#include "engine/base/Bin.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/Camera.h"

namespace {

const Json::Registered<MeshRenderer> meshRenderer;
const Json::Registered<SkinnedRenderer> skinnedRenderer;

std::vector<Ref<Renderer>> seen;  // those whose last call was OnSeen

}  // namespace

ScreenPlace (*Renderer::placeAmongWidgets)(const Object& object, const Camera& camera) = nullptr;

void Renderer::Describe(Type<Renderer>& type) {
  type.Base<Component>();
  type.Field("materials", &Renderer::_materials);
  type.Field("block", &Renderer::_block);
  type.Field("castsShadows", &Renderer::castsShadows);
  type.Field("receivesShadows", &Renderer::receivesShadows);
}

// --- materials

// A camera that is drawing right now may still need the old ones.
void Renderer::DropOwnMaterials() {
  for (std::unique_ptr<Material>& material : _own) Bin::Add(std::move(material));
  _own.clear();
  _used.clear();
}

void Renderer::SetSharedMaterials(std::vector<Ref<Material>> materials) {
  _materials = std::move(materials);
  DropOwnMaterials();
}

std::vector<Ref<Material>> Renderer::OwnMaterials() {
  if (_own.empty()) {
    std::vector<std::unique_ptr<Material>> copies;
    for (const Ref<Material>& material : _materials) {
      copies.push_back(material ? std::make_unique<Material>(*material) : nullptr);
    }
    SetOwnMaterials(std::move(copies));
  }
  return _used;
}

Ref<Material> Renderer::OwnMaterial(int32_t slot) {
  const std::vector<Ref<Material>> all = OwnMaterials();
  return slot < static_cast<int32_t>(all.size()) ? all[slot] : nullptr;
}

void Renderer::SetOwnMaterials(std::vector<std::unique_ptr<Material>> materials) {
  DropOwnMaterials();
  for (const std::unique_ptr<Material>& material : materials) _used.emplace_back(material.get());
  _own = std::move(materials);
}

// --- being seen

bool Renderer::Seen() const {
  return _seenIn >= Clock::FrameNumber() - 1;
}

void Renderer::FindWatchers() {
  const auto& components = Owner().Components();
  const std::pair<size_t, const void*> now{components.size(), components.back().get()};
  if (now == _watchedFor) return;
  _watchedFor = now;
  _watchers.clear();
  for (const std::unique_ptr<Component>& component : components) {
    if (auto* watcher = dynamic_cast<DrawWatcher*>(component.get())) _watchers.push_back(watcher);
  }
}

void Renderer::Collect(const Camera& camera, DrawList& list) {
  if (!camera.Sees(Owner().Layer()) || (camera.seesShadowCastersOnly && !castsShadows)) return;
  const Bounds bounds = WorldBounds();
  if (bounds.Empty() || !camera.Sees(bounds)) return;
  if (camera.LooksAside()) return Draw(camera, list);
  FindWatchers();
  _seenIn = Clock::FrameNumber();
  const auto tell = [&](auto hook) {
    const std::vector<DrawWatcher*> watchers = _watchers;
    for (DrawWatcher* watcher : watchers) {
      if (!dynamic_cast<Component*>(watcher)->On()) continue;
      Guarded([&] { (watcher->*hook)(); }, [&] { return Owner().Path(); });
    }
  };
  if (!_watchers.empty()) {
    if (!std::exchange(_toldSeen, true)) {
      seen.emplace_back(this);
      tell(&DrawWatcher::OnSeen);
    }
    tell(&DrawWatcher::OnWillBeDrawn);
    if (!On()) return;
  }
  const size_t first = list.Size();
  Draw(camera, list);
  if (Owner().Layer() == Layers::UI && placeAmongWidgets)
    list.Place(first, placeAmongWidgets(Owner(), camera));
}

void Renderer::EndFrame() {
  std::erase_if(seen, [](const Ref<Renderer>& renderer) {
    if (!renderer) return true;
    if (renderer->_seenIn == Clock::FrameNumber()) return false;
    renderer->_toldSeen = false;
    for (DrawWatcher* watcher : std::vector(renderer->_watchers)) {
      Guarded([&] { watcher->OnUnseen(); }, [&] { return renderer->Owner().Path(); });
    }
    return true;
  });
}

void Renderer::DrawMesh(const Camera& camera, DrawList& list, const Mesh& mesh, DrawCall call) const {
  call.mesh = &mesh;
  call.block = _block.Empty() ? nullptr : &_block;
  call.layer = Owner().Layer();
  call.distance = camera.DistanceTo(Owner().Position());
  const std::vector<Ref<Material>>& materials = UsedMaterials();
  for (size_t slot = 0; slot < materials.size(); ++slot) {
    call.material = materials[slot].Get();
    call.part = static_cast<int32_t>(slot);
    if (call.material) list.Add(call);
  }
}

// --- meshes

void MeshRenderer::Describe(Type<MeshRenderer>& type) {
  type.Base<Renderer>();
  type.Field("mesh", &MeshRenderer::_mesh);
}

void MeshRenderer::SetSharedMesh(Ref<Mesh> mesh) {
  _mesh = std::move(mesh);
  Bin::Add(std::move(_own));
}

void MeshRenderer::SetOwnMesh(std::unique_ptr<Mesh> mesh) {
  Bin::Add(std::exchange(_own, std::move(mesh)));
}

Bounds MeshRenderer::WorldBounds() const {
  const Mesh* mesh = UsedMesh();
  return mesh ? mesh->LocalBounds().Placed(Owner().SolidToWorld()) : Bounds();
}

void MeshRenderer::Draw(const Camera& camera, DrawList& list) {
  DrawCall call;
  call.place = Owner().SolidToWorld();
  DrawMesh(camera, list, *UsedMesh(), call);
}

// --- bones

void SkinnedRenderer::Describe(Type<SkinnedRenderer>& type) {
  type.Base<Renderer>();
  type.Field("mesh", &SkinnedRenderer::mesh);
  type.Field("skeleton", &SkinnedRenderer::skeleton);
}

void SkinnedRenderer::FindBones() const {
  if (_bonesFor == mesh.Get()) return;
  _bonesFor = mesh.Get();
  _bones.clear();
  if (!mesh) return;
  _bones.resize(mesh->boneNames.size());
  Object& root = skeleton ? *skeleton : Owner();
  root.VisitTree([&](Object& object) {
    const auto found = std::ranges::find(mesh->boneNames, object.Name());
    if (found != mesh->boneNames.end()) {
      Ref<Object>& bone = _bones[static_cast<size_t>(found - mesh->boneNames.begin())];
      if (!bone) bone = &object;
    }
    return true;
  });
}

const std::vector<Ref<Object>>& SkinnedRenderer::Bones() const {
  FindBones();
  return _bones;
}

Bounds SkinnedRenderer::WorldBounds() const {
  Bounds bounds;
  if (!mesh) return bounds;
  FindBones();
  for (size_t i = 0; i < _bones.size(); ++i) {
    if (_bones[i] && i < mesh->boneBounds.size()) {
      bounds.Grow(mesh->boneBounds[i].Placed(_bones[i]->SolidToWorld()));
    }
  }
  return bounds.Empty() ? mesh->LocalBounds().Placed(Owner().SolidToWorld()) : bounds;
}

// Whether any camera sees the ground on which its shadow may fall.
static bool IsShadowSeen(const Renderer& renderer, const Camera& sun) {
  Bounds bounds = renderer.WorldBounds();
  const Vec3 ray = sun.Owner().Forward(), way = ray * (2 * bounds.Size().y / std::max(-ray.y, 0.2f));
  bounds.Grow(Bounds{bounds.low + way, bounds.high + way});
  return std::ranges::any_of(Camera::All(), [&](const Camera* eye) {
    return !eye->seesShadowCastersOnly && eye->Sees(renderer.Owner().Layer()) &&
           Frustum(eye->Projection() * eye->WorldToCamera()).Meets(bounds);
  });
}

void SkinnedRenderer::Draw(const Camera& camera, DrawList& list) {
  if (camera.seesShadowCastersOnly && !IsShadowSeen(*this, camera)) return;
  // The bones have places in the world, so the mesh needs no place of its own.
  _rows.clear();
  for (size_t i = 0; i < std::min(_bones.size(), mesh->bindPoses.size()); ++i) {
    const Mat4 bent = (_bones[i] ? _bones[i]->SolidToWorld() : Owner().SolidToWorld()) * mesh->bindPoses[i];
    for (int row = 0; row < 3; ++row) {
      _rows.emplace_back(bent[0][row], bent[1][row], bent[2][row], bent[3][row]);
    }
  }
  DrawCall call;
  call.bones = _rows;
  DrawMesh(camera, list, *mesh, call);
}

// --- one frame only

namespace {

class Once final : public Drawable {
 public:
  struct Entry {
    Ref<Mesh> mesh;
    Ref<Material> material;
    Ref<Camera> camera;
    bool oneCamera;
    Mat4 place;
    int32_t layer, part;
    Properties block;
  };
  std::vector<Entry> entries;

  void Collect(const Camera& camera, DrawList& list) override {
    if (camera.LooksAside()) return;
    for (const Entry& entry : entries) {
      if (!entry.mesh || !entry.material || !camera.Sees(entry.layer)) continue;
      if (entry.oneCamera && entry.camera != &camera) continue;
      DrawCall call;
      call.mesh = entry.mesh.Get();
      call.material = entry.material.Get();
      call.block = entry.block.Empty() ? nullptr : &entry.block;
      call.place = entry.place;
      call.layer = entry.layer;
      call.part = entry.part;
      call.distance = camera.DistanceTo(Vec3(entry.place[3]));
      list.Add(call);
    }
  }
};

Once& AllOnce() {
  static auto* once = new Once;
  return *once;
}

}  // namespace

void DrawOnce::Mesh(const Ref<::Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int32_t layer,
                    const Ref<Camera>& camera, int32_t part, const Properties* block) {
  Once& once = AllOnce();
  once.SetShown(true);
  once.entries.push_back({mesh, material, camera, camera.LifeOf().Id() != nullptr, place, layer, part,
                          block ? *block : Properties()});
}

void DrawOnce::Clear() {
  AllOnce().entries.clear();
}
