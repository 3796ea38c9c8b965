#pragma once

#include "engine/objects/Object.h"

// A scene that is being loaded. If it is held back, its progress stays at 0.9 until it is allowed to go on.
class SceneLoad {
 public:
  float Progress() const { return _progress; }
  bool Done() const { return _progress >= 1; }
  void SetHeld(bool held) { _held = held; }

 private:
  friend class Scene;
  std::string _name;
  float _progress = 0;
  bool _held = false;
};

// Root objects that are loaded together. One scene is open at a time. Objects with KeepOnLoad outlive it.
class Scene {
 public:
  // Replaces the open scene at the start of the next frame. Of several calls in one frame, the last one
  // counts. If there is no such scene, this logs an error, and the open one stays.
  static void Load(const std::string& name);
  static std::shared_ptr<SceneLoad> LoadAsync(const std::string& name);
  static const std::string& OpenName();
  static Action<const std::string&>& OnLoaded();  // gets the name after each load

  static std::vector<Object*> AllRoots();  // the kept ones first

 private:
  friend class Object;
  friend class World;

  static Scene& Open();
  static Scene& Kept();
  static void LoadDue();
  static void ForgetLoads();  // those that are due or held, and the name of the last one
  static void Replace(const std::string& name);
  void Add(std::unique_ptr<Object> root);
  std::unique_ptr<Object> Take(const Object& root);
  void DestroyAll();

  std::vector<std::unique_ptr<Object>> _roots;
};
