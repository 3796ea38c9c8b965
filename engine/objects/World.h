#pragma once

#include "engine/objects/Object.h"

// The points in a frame at which other parts of the engine do their work.
enum class Step {
  Outside,  // answers from the network and plug-ins, then input
  Animate,  // animators pose the bones, after routines
  Layout,   // anchors and widget batches, after the late frame
  Draw,
};

// All live objects, and the frame that updates them.
class World {
 public:
  // Runs, in this order: start hooks; input from outside; frame hooks; routines; animators; start hooks
  // again; late frame hooks; layout; drawing; end-of-frame routines; the bin. A hook may run another frame.
  static void Frame(float seconds);

  // Adds to a step of every frame, in the order of adding.
  static void OnStep(Step step, Action<> work);

  // All active components of a class, subclasses and interfaces included, in the order of the scenes' trees.
  template <class T>
  static std::vector<Ref<T>> FindAll();
  template <class T>
  static Ref<T> FindFirst();

  static void SetPaused(bool paused);  // calls OnPaused of every component that is on
  static void Quit();
  static bool Quitting();

  // Destroys all objects, and forgets scenes and routines. What OnStep has added stays.
  static void Reset();

 private:
  friend class Object;
  friend class Component;
  static void List(Component& component);  // called when a component is created
  static void AwaitStart(Component& component);
  static void RunStartHooks();
  static void DestroyDue();
};

#include "engine/objects/Scene.h"

template <class T>
std::vector<Ref<T>> World::FindAll() {
  std::vector<Ref<T>> all;
  for (Object* root : Scene::AllRoots()) {
    if (!root->Active()) continue;
    for (const Ref<T>& found : root->GetAllInTree<T>()) all.push_back(found);
  }
  return all;
}

template <class T>
Ref<T> World::FindFirst() {
  for (Object* root : Scene::AllRoots()) {
    if (!root->Active()) continue;
    if (Ref<T> found = root->GetInTree<T>()) return found;
  }
  return nullptr;
}
