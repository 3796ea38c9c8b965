#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/Object.h"

// A template: a tree of objects outside all scenes. They can be read, called and copied, but their hooks
// never run.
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
// and may also have "active", "layer", "tag", "rotation" and "scale". "use" copies another layout, even at
// the root. "set" changes that copy, by "path:Class.field" from its root, or "path:Class": {fields}. "into"
// puts a child below an object of the copy, by its path. Mistakes are logged as errors that name the layout
// and the place in it; everything else still loads.
class Layout {
 public:
  // A listener gets the errors, which then are not logged, and the names that the fields refer to.
  static std::unique_ptr<Object> Read(const Json::Value& layout, const std::string& name,
                                      Json::Reading* listener = nullptr);
  // Its children are the scene's roots. If there is no such scene, this logs an error and returns null.
  static std::unique_ptr<Object> ReadScene(const std::string& name);

  // Copies the template of that path into the scene; null when it is missing.
  static Ref<Object> Show(const std::string& path, Ref<Object> parent = nullptr);

 private:
  friend class TreeReader;
  static void Place(Object& object, const Json::Value& node, Json::Reading& reading);
};
