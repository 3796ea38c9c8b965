#pragma once

#include "engine/base/Bounds.h"
#include "engine/drawing/DrawList.h"
#include "engine/objects/Object.h"
#include "engine/objects/References.h"

// Callbacks for the components beside a renderer.
class DrawWatcher {
 public:
  virtual ~DrawWatcher() = default;
  // A camera (Camera::Current) is about to draw the object. Changes made now still affect this picture.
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
  // Copies for this renderer only. The first call makes them for all slots; later calls return the same ones.
  std::vector<Ref<Material>> OwnMaterials();
  Ref<Material> OwnMaterial(int32_t slot = 0);
  // Gives this renderer materials of its own.
  void SetOwnMaterials(std::vector<std::unique_ptr<Material>> materials);
  const std::vector<Ref<Material>>& UsedMaterials() const { return _own.empty() ? _materials : _used; }

  // Values that override the materials'. They are copied, so call this again after changing the block.
  void SetBlock(const Properties& block) { _block = block; }
  const Properties& Block() const { return _block; }

  virtual Bounds WorldBounds() const = 0;  // of the pose as it is now
  bool Seen() const;                       // by any camera in the last frame that was drawn

  void Collect(const Camera& camera, DrawList& list) final;
  void OnSwitchedOn() override { SetShown(true); }
  void OnSwitchedOff() override { SetShown(false); }

  bool castsShadows = true;
  bool receivesShadows = true;

  static void EndFrame();  // calls OnUnseen for those that are no longer seen

  // Called for objects on the screens' layer.
  static ScreenPlace (*placeAmongWidgets)(const Object& object, const Camera& camera);

 protected:
  virtual void Draw(const Camera& camera, DrawList& list) = 0;
  // Adds a mesh once for each material. Missing fields of `call` are filled in.
  void DrawMesh(const Camera& camera, DrawList& list, const Mesh& mesh, DrawCall call) const;

 private:
  void FindWatchers();
  void DropOwnMaterials();

  std::vector<Ref<Material>> _materials;
  std::vector<std::unique_ptr<Material>> _own;
  std::vector<Ref<Material>> _used;  // references to those in _own
  Properties _block;

  int64_t _seenIn = -1;  // the last frame in which it was seen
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

// A mesh that is moved by bones: the objects below `skeleton` that have the names of the mesh's bones.
class SkinnedRenderer final : public Renderer {
 public:
  static void Describe(Type<SkinnedRenderer>& type);

  Ref<Mesh> mesh;
  Ref<Object> skeleton;  // this renderer's object if not set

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

// Draws a mesh in the current frame only, for all cameras or for one. The block's values are copied.
class DrawOnce {
 public:
  static void Mesh(const Ref<::Mesh>& mesh, const Mat4& place, const Ref<Material>& material,
                   int32_t layer = 0, const Ref<Camera>& camera = nullptr, int32_t part = 0,
                   const Properties* block = nullptr);
  static void Clear();  // called when a frame has been drawn
};
