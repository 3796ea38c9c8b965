#include "engine/objects/TreeCopying.h"

std::unique_ptr<Object> TreeCopying::Copy(const Object& original) {
  std::unique_ptr<Object> copy = CopyShape(original);
  TreeCopying copying;
  copying.CopyFields(original);
  const_cast<Object&>(original).VisitTree([](Object& object) {
    object._copy = nullptr;
    for (const std::unique_ptr<Component>& component : object._components) component->_copy = nullptr;
    return true;
  });
  return copy;
}

std::unique_ptr<Object> TreeCopying::CopyShape(const Object& original) {
  std::unique_ptr<Object> copy(new Object(original._name));
  original._copy = copy.get();
  copy->_tag = original._tag;
  copy->_layer = original._layer;
  copy->_activeSelf = original._activeSelf;
  copy->_position = original._position;
  copy->_rotation = original._rotation;
  copy->_scale = original._scale;
  copy->_components.reserve(original._components.size());
  for (const std::unique_ptr<Component>& component : original._components) {
    component->_copy = &copy->Add(component->Class());
  }
  copy->_children.reserve(original._children.size());
  for (const std::unique_ptr<Object>& child : original._children) {
    std::unique_ptr<Object> childCopy = CopyShape(*child);
    childCopy->_parent = copy.get();
    copy->_children.push_back(std::move(childCopy));
  }
  return copy;
}

void TreeCopying::CopyFields(const Object& original) {
  for (const std::unique_ptr<Component>& component : original._components) {
    const Json::TypeInfo& type = component->Class();
    type.Copy(component->_copy->Whole(), component->Whole(), *this);
  }
  for (const std::unique_ptr<Object>& child : original._children) CopyFields(*child);
}
