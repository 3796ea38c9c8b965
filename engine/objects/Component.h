#pragma once

#include "engine/base/Action.h"
#include "engine/objects/Routine.h"
#include "json/Type.h"

class Object;

// Something that an object can do. The hooks are only called by the engine, and all of them are optional.
class Component : public Tracked {
 public:
  static void Describe(Type<Component>& type);

  Object& Owner() const { return *_owner; }
  const Json::TypeInfo& Class() const { return *_class; }
  void* Whole() const { return _whole; }  // the whole component, as a pointer to its own class

  bool Enabled() const { return _enabled; }  // the component's own switch
  void SetEnabled(bool enabled);
  bool On() const { return _on; }  // enabled, and its object active in the scene

  // Once, inside the call that made the object, or when the object first becomes active.
  virtual void OnCreated() {}
  // Called whenever On changes.
  virtual void OnSwitchedOn() {}
  virtual void OnSwitchedOff() {}
  // Once, after the code that made the object has returned and before its first frame.
  virtual void OnFirstFrame() {}
  // Each frame while on. Do not call these empty versions: they take the component off the frame's list.
  virtual void OnFrame() { _frames = false; }
  virtual void OnLateFrame() { _lateFrames = false; }
  // Once, inside the call to Destroy, while everything is still reachable. Only after OnCreated.
  virtual void OnDestroyed() {}
  // The application was paused or resumed.
  virtual void OnPaused(bool) {}

  // Runs a routine up to its first wait. It ends with this component, or when its object is switched off.
  RoutineHandle Start(Routine routine) { return Routines::Start(*this, std::move(routine)); }
  // The same, but the routine also ends when `also` is gone.
  RoutineHandle Start(Routine routine, const Tracked* also) {
    return Routines::Start(*this, std::move(routine), also);
  }
  void StopAllRoutines() { Routines::StopAllOf(*this); }

 private:
  friend class Object;
  friend class World;
  friend class TreeCopying;

  void SwitchOn();
  void SwitchOff();
  std::string Place() const;  // for the log

  Object* _owner = nullptr;
  void* _whole = nullptr;
  const Json::TypeInfo* _class = nullptr;
  mutable Component* _copy = nullptr;  // while its tree is being copied
  bool _enabled = true;
  bool _on = false;
  bool _created = false;
  bool _started = false;
  bool _destroyed = false;
  bool _frames = true;
  bool _lateFrames = true;
  bool _listed = false;
};
