#pragma once

#include "engine/base/Bounds.h"
#include "engine/drawing/DrawList.h"
#include "engine/objects/Object.h"
#include "engine/objects/References.h"

// What a component beside a renderer may be told.
class DrawWatcher {
 public:
  virtual ~DrawWatcher() = default;
  // A camera (Camera::Current) is about to draw the object; what is changed now counts for that picture.
  virtual void OnWillBeDrawn() {}
  virtual void OnSeen() {}    // some camera sees it, and none did in the frame before
  virtual void OnUnseen() {}  // no camera has seen it in this frame
};

// Shows something of its object to every camera that sees the object's layer.
class Renderer : public Component, public Drawable {
 public:
  static void Describe(Type<Renderer>& type);

  // The materials as they were set, shared by all who use them.
  const std::vector<Ref<Material>>& SharedMaterials() const { return _materials; }
  void SetSharedMaterials(std::vector<Ref<Material>> materials);
  // Copies for this renderer alone, made for all slots at the first call and the same ones afterwards.
  std::vector<Ref<Material>> OwnMaterials();
  Ref<Material> OwnMaterial(int32_t slot = 0);
  // Hands over materials to this renderer alone.
  void SetOwnMaterials(std::vector<std::unique_ptr<Material>> materials);
  const std::vector<Ref<Material>>& UsedMaterials() const { return _own.empty() ? _materials : _used; }

  // Values that hold against the materials'. They are copied: later changes of the block need a new call.
  void SetBlock(const Properties& block) { _block = block; }
  const Properties& Block() const { return _block; }

  virtual Bounds WorldBounds() const = 0;  // of the pose as it is now
  bool Seen() const;                       // by any camera in the last frame that was drawn

  void Collect(const Camera& camera, DrawList& list) final;
  void OnSwitchedOn() override { SetShown(true); }
  void OnSwitchedOff() override { SetShown(false); }

  bool castsShadows = true;
  bool receivesShadows = true;

  static void EndFrame();  // tells who is no longer seen

  // Asked for what stands on the screens' layer.
  static ScreenPlace (*placeAmongWidgets)(const Object& object, const Camera& camera);

 protected:
  virtual void Draw(const Camera& camera, DrawList& list) = 0;
  // Adds a mesh once for each material; what is left out of `call` is filled in.
  void DrawMesh(const Camera& camera, DrawList& list, const Mesh& mesh, DrawCall call) const;

 private:
  void FindWatchers();
  void DropOwnMaterials();

  std::vector<Ref<Material>> _materials;
  std::vector<std::unique_ptr<Material>> _own;
  std::vector<Ref<Material>> _used;  // the own ones
  Properties _block;

  int64_t _seenIn = -1;  // the frame
  bool _toldSeen = false;
  std::vector<DrawWatcher*> _watchers;
  std::pair<size_t, const void*> _watchedFor{0, nullptr};  // how many components there were, and the last one
};

class MeshRenderer final : public Renderer {
 public:
  static void Describe(Type<MeshRenderer>& type);

  Ref<Mesh> SharedMesh() const { return _mesh; }
  void SetSharedMesh(Ref<Mesh> mesh);
  void SetOwnMesh(std::unique_ptr<Mesh> mesh);
  Mesh* UsedMesh() const { return _own ? _own.get() : _mesh.Get(); }

  Bounds WorldBounds() const override;

 protected:
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  Ref<Mesh> _mesh;
  std::unique_ptr<Mesh> _own;
};

// A mesh that bones move: the objects of the mesh's bone names below `skeleton`, where they stand right now.
class SkinnedRenderer final : public Renderer {
 public:
  static void Describe(Type<SkinnedRenderer>& type);

  Ref<Mesh> mesh;
  Ref<Object> skeleton;  // this renderer's object without one

  Bounds WorldBounds() const override;
  const std::vector<Ref<Object>>& Bones() const;  // null where one is missing

 protected:
  void Draw(const Camera& camera, DrawList& list) override;

 private:
  void FindBones() const;

  mutable std::vector<Ref<Object>> _bones;
  mutable const Mesh* _bonesFor = nullptr;
  std::vector<Vec4> _rows;
};

// Draws a mesh in the frame that is running, for all cameras or for one. The block's values are copied.
class DrawOnce {
 public:
  static void Mesh(const Ref<::Mesh>& mesh, const Mat4& place, const Ref<Material>& material,
                   int32_t layer = 0, const Ref<Camera>& camera = nullptr, int32_t part = 0,
                   const Properties* block = nullptr);
  static void Clear();  // at the end of each frame's drawing
};
