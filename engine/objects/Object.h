#pragma once

#include "engine/base/Math.h"
#include "engine/objects/Component.h"

class Scene;

// A thing in a scene or a template: a name, a place, children and components. It is owned by its parent, or
// by its scene if it has none. Everybody else holds a Ref.
class Object final : public Tracked {
 public:
  // A new object in the running scene, or below a parent.
  static Ref<Object> Create(std::string name = "Object", Ref<Object> parent = nullptr);

  // Copies an object or a template into the scene. References within the original become references within
  // the copy. Its creation hooks have run when this returns.
  static Ref<Object> Copy(const Object& original, Ref<Object> parent = nullptr);
  static Ref<Object> Copy(const Object& original, Vec3 position, Quat rotation, Ref<Object> parent = nullptr);

  // Runs the hooks of the whole tree. When this returns, all references to the object are null. Calling it
  // again does no harm.
  static void Destroy(const Ref<Object>& object);
  static void Destroy(const Ref<Component>& component);
  static void DestroyAfter(const Ref<Object>& object, float seconds);

  // The first active object in the scenes that has this name, or this path from a root.
  static Ref<Object> Find(std::string_view path);
  // Only active objects in the scenes, in the order of their trees.
  static std::vector<Ref<Object>> FindAllWithTag(std::string_view tag);

  ~Object() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  const std::string& Tag() const { return _tag; }
  void SetTag(std::string tag) { _tag = std::move(tag); }
  int32_t Layer() const { return _layer; }
  void SetLayer(int32_t layer) { _layer = layer; }
  void SetLayerOfTree(int32_t layer);

  bool ActiveSelf() const { return _activeSelf; }
  bool Active() const { return _active; }  // so are all its parents, and it is in a scene
  void SetActive(bool active);
  // The object survives the loading of scenes.
  void KeepOnLoad();

  // --- the tree
  Ref<Object> Parent() const { return _parent; }
  void SetParent(const Ref<Object>& parent, bool keepWorldPlace = true);  // null: a root of the scene
  int32_t ChildCount() const { return static_cast<int32_t>(_children.size()); }
  Object& Child(int32_t index) const { return *_children.at(index); }
  const std::vector<std::unique_ptr<Object>>& Children() const { return _children; }
  int32_t Index() const;  // among its parent's children
  void SetIndex(int32_t index);
  bool IsBelow(const Object& ancestor) const;  // the object itself included
  // A child by name, or a path of names "a/b/c"; children that are switched off included.
  Ref<Object> FindChild(std::string_view path) const;
  std::string Path() const;
  // Calls visit(object) for this object and all below, parents first. If it returns false, that branch ends.
  template <class F>
  void VisitTree(F&& visit);

  // --- components
  template <class T>
  T& Add();
  Ref<Component> Add(std::string_view className);  // null for a class that is not registered
  Component& Add(const Json::TypeInfo& type);
  template <class T>
  Ref<T> Get() const;  // T may be a base class or an interface
  template <class T>
  Ref<T> GetInParents() const;  // this object first
  template <class T>
  Ref<T> GetInTree(bool inactiveToo = false) const;  // this object first, then depth first
  template <class T>
  std::vector<Ref<T>> GetAllInTree(bool inactiveToo = false) const;
  Ref<Component> Get(std::string_view className) const;  // or of a class derived from it
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  // --- messages by name: to every component that has such an operation, switched off or not
  bool Send(std::string_view operation, const std::any& argument = {}, bool required = false);
  void SendUp(std::string_view operation, const std::any& argument = {});    // this object and its ancestors
  void SendDown(std::string_view operation, const std::any& argument = {});  // this object and all below

  // --- the place
  Vec3 LocalPosition() const { return _position; }
  Quat LocalRotation() const { return _rotation; }
  Vec3 LocalScale() const { return _scale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalPlace(Vec3 position, Quat rotation, Vec3 scale);
  void ResetLocalPlace() { SetLocalPlace(Vec3(0), Quat(1, 0, 0, 0), Vec3(1)); }

  Vec3 Position() const { return Vec3(LocalToWorld()[3]); }
  Quat Rotation() const;
  Vec3 WorldScale() const;  // not exact for rotated objects below an uneven scale
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void LookAt(Vec3 point, Vec3 up = {0, 1, 0});  // does nothing if that is its own place
  void RotateAround(Vec3 point, Vec3 axis, float degrees);
  Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
  Vec3 Up() const { return Rotation() * Vec3(0, 1, 0); }
  Vec3 Right() const { return Rotation() * Vec3(1, 0, 0); }

  const Mat4& LocalToWorld() const;
  // The same for solid meshes: below a flat scale, they keep their depth.
  Mat4 SolidToWorld() const;
  Vec3 ToWorld(Vec3 local) const { return Vec3(LocalToWorld() * Vec4(local, 1.0f)); }
  // Also works below a flat scale such as (1, 1, 0). Along an axis without extent, the result is 0.
  Vec3 ToLocal(Vec3 world) const;
  // Converts a point from this object's space to another's. It goes up only to the nearest common parent, so
  // a scale of 0 further up does not matter.
  Vec3 Carry(Vec3 local, const Object& to) const;
  // Increases when the world place changes, but then not again until LocalToWorld is read.
  uint32_t Moves() const { return _moves; }
  // The same for anything below this object, itself not included.
  uint32_t MovesBelow() const { return _movesBelow; }
  // Increases whenever an object below is added, removed or moved among its siblings.
  uint32_t TreeChanges() const { return _treeChanges; }

 private:
  friend class Component;
  friend class Layout;
  friend class Scene;
  friend class TreeReader;
  friend class TreeCopying;
  friend class World;

  explicit Object(std::string name) : _name(std::move(name)) {}

  std::unique_ptr<Object> Detach();
  void Attach(std::unique_ptr<Object> child);
  void MarkMoved();
  void SpreadMove();
  void MarkTreeChanged();
  void SetInScene(bool inScene);
  void UpdateActive();  // after a switch, or a move in the tree
  void SpreadActive(bool active, std::vector<Object*>& changed);
  void RunDestroyHooks();
  void MarkTreeGone();

  std::string _name;
  std::string _tag;
  int32_t _layer = 0;
  bool _activeSelf = true;
  bool _active = false;
  bool _inScene = false;
  bool _destroying = false;
  mutable bool _worldStale = true;
  uint32_t _moves = 1;
  uint32_t _movesBelow = 1;
  uint32_t _treeChanges = 1;

  Object* _parent = nullptr;
  Scene* _scene = nullptr;  // of a root
  std::vector<std::unique_ptr<Object>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  mutable Object* _copy = nullptr;  // while its tree is being copied

  Vec3 _position = Vec3(0);
  Quat _rotation = Quat(1, 0, 0, 0);
  Vec3 _scale = Vec3(1);
  mutable Mat4 _world = Mat4(1);
};

template <class F>
void Object::VisitTree(F&& visit) {
  if (!visit(*this)) return;
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->VisitTree(visit);
}

template <class T>
T& Object::Add() {
  return static_cast<T&>(Add(Json::TypeInfo::Of<T>()));
}

template <class T>
Ref<T> Object::Get() const {
  for (const std::unique_ptr<Component>& component : _components) {
    if (T* found = dynamic_cast<T*>(component.get())) return found;
  }
  return nullptr;
}

template <class T>
Ref<T> Object::GetInParents() const {
  for (const Object* object = this; object; object = object->_parent) {
    if (Ref<T> found = object->Get<T>()) return found;
  }
  return nullptr;
}

template <class T>
Ref<T> Object::GetInTree(bool inactiveToo) const {
  if (!inactiveToo && !_activeSelf) return nullptr;
  if (Ref<T> found = Get<T>()) return found;
  for (const std::unique_ptr<Object>& child : _children) {
    if (Ref<T> found = child->GetInTree<T>(inactiveToo)) return found;
  }
  return nullptr;
}

template <class T>
std::vector<Ref<T>> Object::GetAllInTree(bool inactiveToo) const {
  std::vector<Ref<T>> all;
  const_cast<Object*>(this)->VisitTree([&](Object& object) {
    if (!inactiveToo && !object._activeSelf) return false;
    for (const std::unique_ptr<Component>& component : object._components) {
      if (T* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    }
    return true;
  });
  return all;
}
