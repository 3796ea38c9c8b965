#pragma once

#include "engine/objects/Object.h"

// Copies a tree field by field. References within the tree become references within the copy.
class TreeCopying final : public Json::Copying {
 public:
  static std::unique_ptr<Object> Copy(const Object& original);

  // The counterpart of an object or component in the copy; null if it lies outside the tree.
  Object* CopyOf(const Object& original) const { return original._copy; }
  Component* CopyOf(const Component& original) const { return original._copy; }

 private:
  static std::unique_ptr<Object> CopyShape(const Object& original);
  void CopyFields(const Object& original);
};
