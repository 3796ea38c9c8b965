#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/Object.h"

// A template: a tree of live objects outside every scene, readable, callable and copyable. No hook of it
// runs.
class Template final : public Asset {
 public:
  explicit Template(std::unique_ptr<Object> root) : _root(std::move(root)) {}
  Object& Root() const { return *_root; }

 private:
  std::unique_ptr<Object> _root;
};

// Reads layouts and scenes. An object is written
//
//   {"name": "Title", "position": [0, 40, 0], "components": [{"class": "Label", "text": "tf_news"}],
//    "children": [{"use": "Prefabs/Pieces/Button", "name": "Close",
//                  "set": {"Label:Label.text": "tf_close", ":UIButton.onClick": [...]}}]}
//
// with "active", "layer", "tag", "rotation" and "scale" where they matter. "use" takes a copy of another
// layout, at the root too, and "set" changes it, by "path:Class.field" from its root, or "path:Class":
// {fields}; a child may go "into" an object of the used layout by its path. What is wrong is an error in the
// log that names the layout and the place in it; everything else still loads.
class Layout {
 public:
  // A listener is told what is wrong in place of the log, and what the fields name.
  static std::unique_ptr<Object> Read(const Json::Value& layout, const std::string& name,
                                      Json::Reading* listener = nullptr);
  // Its children are the scene's roots. Null, with an error in the log, when there is no such scene.
  static std::unique_ptr<Object> ReadScene(const std::string& name);

  // Copies the template of that path into the scene; null when it is missing.
  static Ref<Object> Show(const std::string& path, Ref<Object> parent = nullptr);

 private:
  friend class TreeReader;
  static void Place(Object& object, const Json::Value& node, Json::Reading& reading);
};
