#include "engine/objects/Object.h"

#include "engine/base/Bin.h"
#include "engine/base/Log.h"
#include "engine/objects/TreeCopying.h"
#include "engine/objects/World.h"

namespace {

Vec3 DivideBySize(Vec3 vector, Vec3 size) {
  for (int axis = 0; axis < 3; ++axis) vector[axis] = size[axis] == 0 ? 0 : vector[axis] / size[axis];
  return vector;
}

}  // namespace

Object::~Object() = default;

Ref<Object> Object::Create(std::string name, Ref<Object> parent) {
  std::unique_ptr<Object> made(new Object(std::move(name)));
  Object& object = *made;
  if (parent) {
    parent->Attach(std::move(made));
  } else {
    Scene::Open().Add(std::move(made));
  }
  object.UpdateActive();
  return &object;
}

Ref<Object> Object::Copy(const Object& original, Ref<Object> parent) {
  return Copy(original, original._position, original._rotation, std::move(parent));
}

Ref<Object> Object::Copy(const Object& original, Vec3 position, Quat rotation, Ref<Object> parent) {
  std::unique_ptr<Object> made = TreeCopying::Copy(original);
  Object& object = *made;
  object._name += "(Clone)";
  object._position = position;
  object._rotation = rotation;
  if (parent) {
    parent->Attach(std::move(made));
  } else {
    Scene::Open().Add(std::move(made));
  }
  object.UpdateActive();
  return &object;
}

void Object::Destroy(const Ref<Object>& reference) {
  if (!reference || reference->_destroying) return;
  Object& object = *reference;
  object._destroying = true;
  object.RunDestroyHooks();
  std::unique_ptr<Object> owned = object.Detach();
  object.MarkTreeGone();
  Bin::Add(std::move(owned));
}

void Object::Destroy(const Ref<Component>& reference) {
  if (!reference || reference->_destroyed) return;
  Component& component = *reference;
  Object& owner = component.Owner();
  component.SwitchOff();
  component._destroyed = true;
  if (component._created) Guarded([&] { component.OnDestroyed(); }, [&] { return component.Place(); });
  component.StopAllRoutines();
  component.MarkGone();
  const auto place = std::ranges::find(owner._components, &component, &std::unique_ptr<Component>::get);
  if (place == owner._components.end()) return;
  Bin::Add(std::move(*place));
  owner._components.erase(place);
}

void Object::RunDestroyHooks() {
  std::vector<Component*> all;
  VisitTree([&](Object& object) {
    object._destroying = true;
    for (const std::unique_ptr<Component>& component : object._components) all.push_back(component.get());
    return true;
  });
  for (Component* component : all) {
    component->SwitchOff();
    component->StopAllRoutines();
  }
  for (Component* component : all) {
    if (std::exchange(component->_destroyed, true) || !component->_created) continue;
    Guarded([&] { component->OnDestroyed(); }, [&] { return component->Place(); });
  }
}

void Object::MarkTreeGone() {
  MarkGone();
  _active = false;
  for (const std::unique_ptr<Component>& component : _components) component->MarkGone();
  for (const std::unique_ptr<Object>& child : _children) child->MarkTreeGone();
}

// --- the tree

std::unique_ptr<Object> Object::Detach() {
  std::unique_ptr<Object> owned;
  if (_parent) {
    const auto place = std::ranges::find(_parent->_children, this, &std::unique_ptr<Object>::get);
    owned = std::move(*place);
    _parent->_children.erase(place);
    _parent->MarkTreeChanged();
    _parent = nullptr;
  } else if (_scene) {
    owned = _scene->Take(*this);
    _scene = nullptr;
  }
  return owned;
}

void Object::Attach(std::unique_ptr<Object> child) {
  child->_parent = this;
  child->MarkMoved();
  child->SetInScene(_inScene);
  _children.push_back(std::move(child));
  MarkTreeChanged();
}

void Object::SetParent(const Ref<Object>& parent, bool keepWorldPlace) {
  if (parent.Get() == _parent && (_parent || _scene)) return;
  if (parent && parent->IsBelow(*this)) throw std::logic_error(Path() + " cannot lie below itself");
  const Vec3 position = Position();
  const Quat rotation = Rotation();
  const Vec3 scale = WorldScale();

  std::unique_ptr<Object> owned = Detach();
  if (parent) {
    parent->Attach(std::move(owned));
  } else {
    Scene::Open().Add(std::move(owned));
  }
  if (keepWorldPlace) {
    SetPosition(position);
    SetRotation(rotation);
    SetLocalScale(_parent ? DivideBySize(scale, _parent->WorldScale()) : scale);
  }
  MarkMoved();
  UpdateActive();
}

int32_t Object::Index() const {
  if (!_parent) return 0;
  const auto place = std::ranges::find(_parent->_children, this, &std::unique_ptr<Object>::get);
  return static_cast<int32_t>(place - _parent->_children.begin());
}

void Object::SetIndex(int32_t index) {
  if (!_parent) return;
  std::vector<std::unique_ptr<Object>>& siblings = _parent->_children;
  const auto from = siblings.begin() + Index();
  const auto to = siblings.begin() + std::clamp(index, 0, static_cast<int32_t>(siblings.size()) - 1);
  if (from < to) std::rotate(from, from + 1, to + 1);
  if (to < from) std::rotate(to, from, from + 1);
  _parent->MarkTreeChanged();
}

bool Object::IsBelow(const Object& ancestor) const {
  for (const Object* object = this; object; object = object->_parent) {
    if (object == &ancestor) return true;
  }
  return false;
}

Ref<Object> Object::FindChild(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (const std::unique_ptr<Object>& child : _children) {
    if (child->_name != name) continue;
    if (slash == path.npos) return child.get();
    if (Ref<Object> found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

Ref<Object> Object::Find(std::string_view path) {
  Ref<Object> found;
  const size_t slash = path.find('/');
  for (Object* root : Scene::AllRoots()) {
    if (slash != path.npos) {
      if (root->_name == path.substr(0, slash)) found = root->FindChild(path.substr(slash + 1));
      if (found && found->Active()) return found;
      continue;
    }
    root->VisitTree([&](Object& object) {
      if (found || !object._active) return false;
      if (object._name == path) found = &object;
      return !found;
    });
    if (found) return found;
  }
  return nullptr;
}

std::string Object::Path() const {
  return _parent ? _parent->Path() + "/" + _name : _name;
}

void Object::SetLayerOfTree(int32_t layer) {
  VisitTree([layer](Object& object) {
    object._layer = layer;
    return true;
  });
}

// --- activity

void Object::SetActive(bool active) {
  if (_activeSelf == active) return;
  _activeSelf = active;
  UpdateActive();
}

void Object::SetInScene(bool inScene) {
  if (_inScene == inScene) return;
  _inScene = inScene;
  for (const std::unique_ptr<Object>& child : _children) child->SetInScene(inScene);
}

void Object::UpdateActive() {
  const bool active = _inScene && _activeSelf && (!_parent || _parent->_active);
  if (active == _active) return;
  std::vector<Object*> changed;
  SpreadActive(active, changed);

  // Hooks may switch parts of the tree back or destroy them. The hooks of those parts have then run already.
  // Destroyed objects can still be read here, because the bin keeps them.
  if (!active) {
    for (const Object* object : changed) {
      for (size_t i = 0; i < object->_components.size(); ++i) {
        Component& component = *object->_components[i];
        if (object->_active) break;
        component.SwitchOff();
        component.StopAllRoutines();
      }
    }
    return;
  }
  // All are created before any is switched on, so that each finds the others ready.
  for (const Object* object : changed) {
    for (size_t i = 0; i < object->_components.size(); ++i) {
      Component& component = *object->_components[i];
      if (!object->_active) break;
      if (component._created || component._destroyed) continue;
      component._created = true;
      World::List(component);
      Guarded([&] { component.OnCreated(); }, [&] { return component.Place(); });
    }
  }
  for (const Object* object : changed) {
    for (size_t i = 0; i < object->_components.size(); ++i) {
      Component& component = *object->_components[i];
      if (!object->_active) break;
      if (component._enabled && component._created) component.SwitchOn();
    }
  }
}

void Object::SpreadActive(bool active, std::vector<Object*>& changed) {
  if (_active == active) return;
  _active = active;
  changed.push_back(this);
  for (const std::unique_ptr<Object>& child : _children) {
    if (child->_activeSelf) child->SpreadActive(active, changed);
  }
}

// --- components

Component& Object::Add(const Json::TypeInfo& type) {
  static const Json::TypeInfo& base = Json::TypeInfo::Of<Component>();
  void* made = type.Create();
  auto* component = made ? static_cast<Component*>(type.Upcast(made, base)) : nullptr;
  if (!component) throw std::logic_error(type.Name() + " cannot be added to an object");
  component->_owner = this;
  component->_whole = made;
  component->_class = &type;
  _components.emplace_back(component);
  if (!_active) return *component;
  component->_created = true;
  World::List(*component);
  Guarded([&] { component->OnCreated(); }, [&] { return component->Place(); });
  if (component->_enabled && _active) component->SwitchOn();
  return *component;
}

Ref<Component> Object::Add(std::string_view className) {
  const Json::TypeInfo* type = Json::TypeInfo::Find(className);
  return type ? Ref<Component>(&Add(*type)) : nullptr;
}

Ref<Component> Object::Get(std::string_view className) const {
  const Json::TypeInfo* type = Json::TypeInfo::Find(className);
  for (const std::unique_ptr<Component>& component : _components) {
    const Json::TypeInfo& own = component->Class();
    if (type ? own.Upcast(component->Whole(), *type) != nullptr : own.Name() == className)
      return component.get();
  }
  return nullptr;
}

// --- messages

bool Object::Send(std::string_view name, const std::any& argument, bool required) {
  bool received = false;
  for (size_t i = 0; i < _components.size(); ++i) {
    Component& component = *_components[i];
    const Json::Operation* operation = component._class->FindOperation(name);
    if (!operation) continue;
    received = true;
    Guarded([&] { operation->Call(component.Whole(), argument); },
            [&] { return std::string(name) + " of " + component.Place(); });
  }
  if (!received && required) Log::Error("Nothing on " + Path() + " receives \"" + std::string(name) + "\"");
  return received;
}

void Object::SendUp(std::string_view operation, const std::any& argument) {
  for (Object* object = this; object; object = object->_parent) object->Send(operation, argument);
}

void Object::SendDown(std::string_view operation, const std::any& argument) {
  std::vector<Object*> tree;  // as it is now: receivers may change it
  VisitTree([&](Object& object) {
    tree.push_back(&object);
    return true;
  });
  for (Object* object : tree) object->Send(operation, argument);
}

// --- the place

void Object::MarkMoved() {
  if (_worldStale) return;  // and all below with it
  SpreadMove();
  for (Object* above = _parent; above; above = above->_parent) ++above->_movesBelow;
}

void Object::SpreadMove() {
  if (_worldStale) return;
  _worldStale = true;
  ++_moves;
  for (const std::unique_ptr<Object>& child : _children) child->SpreadMove();
}

void Object::MarkTreeChanged() {
  for (Object* object = this; object; object = object->_parent) ++object->_treeChanges;
}

const Mat4& Object::LocalToWorld() const {
  if (!_worldStale) return _world;
  Mat4 local = glm::mat4_cast(_rotation);
  for (int axis = 0; axis < 3; ++axis) local[axis] *= _scale[axis];
  local[3] = Vec4(_position, 1);
  _world = _parent ? _parent->LocalToWorld() * local : local;
  _worldStale = false;
  return _world;
}

Mat4 Object::SolidToWorld() const {
  const Mat4& world = LocalToWorld();
  const Vec3 x(world[0]), y(world[1]), z(world[2]);
  const float volume = std::abs(glm::dot(glm::cross(x, y), z));
  if (volume > 1e-6f * glm::length(x) * glm::length(y) * glm::length(z)) return world;
  Mat4 local = glm::mat4_cast(_rotation);
  const Vec3 scale(_scale.x, _scale.y, _scale.z == 0 ? _scale.y : _scale.z);
  for (int axis = 0; axis < 3; ++axis) local[axis] *= scale[axis];
  local[3] = Vec4(_position, 1);
  return _parent ? _parent->SolidToWorld() * local : local;
}

void Object::SetLocalPosition(Vec3 position) {
  if (position == _position) return;
  _position = position;
  MarkMoved();
}

void Object::SetLocalRotation(Quat rotation) {
  if (rotation == _rotation) return;
  _rotation = rotation;
  MarkMoved();
}

void Object::SetLocalScale(Vec3 scale) {
  if (scale == _scale) return;
  _scale = scale;
  MarkMoved();
}

void Object::SetLocalPlace(Vec3 position, Quat rotation, Vec3 scale) {
  SetLocalPosition(position);
  SetLocalRotation(rotation);
  SetLocalScale(scale);
}

Quat Object::Rotation() const {
  return _parent ? _parent->Rotation() * _rotation : _rotation;
}

Vec3 Object::WorldScale() const {
  return _parent ? _parent->WorldScale() * _scale : _scale;
}

Vec3 Object::ToLocal(Vec3 world) const {
  const Vec3 inParent = _parent ? _parent->ToLocal(world) : world;
  return DivideBySize(glm::conjugate(_rotation) * (inParent - _position), _scale);
}

Vec3 Object::Carry(Vec3 local, const Object& to) const {
  const Object* shared = this;
  while (shared && !to.IsBelow(*shared)) {
    local = shared->_position + shared->_rotation * (local * shared->_scale);
    shared = shared->_parent;
  }
  std::vector<const Object*> down;
  for (const Object* object = &to; object != shared; object = object->_parent) down.push_back(object);
  for (auto object = down.rbegin(); object != down.rend(); ++object) {
    local = DivideBySize(glm::conjugate((*object)->_rotation) * (local - (*object)->_position),
                         (*object)->_scale);
  }
  return local;
}

void Object::SetPosition(Vec3 position) {
  SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}

void Object::SetRotation(Quat rotation) {
  SetLocalRotation(_parent ? glm::conjugate(_parent->Rotation()) * rotation : rotation);
}

void Object::KeepOnLoad() {
  if (_parent || _scene == &Scene::Kept()) return;
  std::unique_ptr<Object> owned = Detach();
  Scene::Kept().Add(std::move(owned));
}

void Object::LookAt(Vec3 point, Vec3 up) {
  if (!Near(point, Position())) SetRotation(LookRotation(point - Position(), up));
}

void Object::RotateAround(Vec3 point, Vec3 axis, float degrees) {
  const Quat turn = AngleAxis(degrees, axis);
  SetPosition(point + turn * (Position() - point));
  SetRotation(Normalize(turn * Rotation()));
}

std::vector<Ref<Object>> Object::FindAllWithTag(std::string_view tag) {
  std::vector<Ref<Object>> all;
  for (Object* root : Scene::AllRoots()) {
    root->VisitTree([&](Object& object) {
      if (object._active && object._tag == tag) all.push_back(&object);
      return object._active;
    });
  }
  return all;
}
