#pragma once

#include "engine/drawing/Clip.h"
#include "engine/objects/Object.h"
#include "engine/objects/References.h"

// Which clip each state plays, and which state follows. One controller can be made for all figures. Others,
// each for one figure, then replace its clips with their own:
//
//   "Figures/Hero.animator.json"   {"start": "Idle", "states": {"Idle": {"clip": "Idle"},
//                                   "Move1": {"clip": "Attack", "then": "Idle", "unless": "IsDead"}}}
//   "Figures/Ashka.animator.json"  {"base": "Figures/Hero", "clips": {"Idle": "Figures/Ashka/Idle"}}
class AnimatorController final : public Asset {
 public:
  struct State {
    std::string name, clip;
    int32_t id = 0;  // Animator::Hash of "Base Layer." and the name
    float speed = 1;
    std::string then, unless;  // the state that follows when the clip ends, unless that parameter is true
    float fade = 0.2f;
  };

  static std::unique_ptr<AnimatorController> Read(const Json::Value& file);

  // Null if there is none. An animator that plays a state keeps it, even when the controller is unloaded.
  std::shared_ptr<const State> Find(int32_t id) const;
  std::shared_ptr<const State> Start() const;

  // --- replacing the clips
  bool IsOverride() const { return _base != nullptr; }
  Ref<Clip> ClipAt(const std::string& place) const;  // what a state with that clip plays now
  const std::vector<std::pair<std::string, Ref<Clip>>>& Clips() const { return _clips; }  // the original ones
  bool HasPlace(const std::string& place) const;
  // Null restores the original clip. Animators play the new one from their next frame on.
  void Replace(const std::string& place, Ref<Clip> clip);
  // How often clips were replaced, here and in its base. Animators compare this to notice new ones.
  uint32_t Replacements() const { return _replacements + (_base ? _base->Replacements() : 0); }

 private:
  Ref<AnimatorController> _base;
  std::vector<std::shared_ptr<const State>> _states;
  std::string _start;
  std::vector<std::pair<std::string, Ref<Clip>>> _clips;
  std::unordered_map<std::string, Ref<Clip>> _replaced;
  uint32_t _replacements = 0;
};

// Moves the objects below its own as the states of a controller say. This happens after the frame's routines,
// and before the late frame.
class Animator final : public Component {
 public:
  static void Describe(Type<Animator>& type);
  static constexpr std::string_view Layer = "Base Layer.";
  static int32_t Hash(std::string_view text);  // never 0

  struct StateInfo {
    int32_t id = 0;            // 0: none
    float normalizedTime = 0;  // above 1 when it has looped
    float length = 0;
  };

  Ref<AnimatorController> controller;
  std::string begins;  // the state that it begins with, in place of the controller's
  float beginsAt = 0;  // how far into it, 0 to 1; so that neighbors do not breathe in step
  float speed = 1;
  bool humanoid = true;     // loaded, but not used
  bool alwaysMoves = true;  // if off, it stops while no camera sees it
  bool warnings = true;     // about states that do not exist

  int32_t LayerCount() const { return controller ? 1 : 0; }
  // Takes effect at once: Current returns the new state directly after the call.
  void Play(int32_t state, float normalizedTime = 0);
  void Play(std::string_view name) { Play(Hash(std::string(Layer) + std::string(name))); }
  // Blends for that many seconds. A state that is already playing starts again.
  void CrossFade(int32_t state, float seconds = 0.1f);
  void CrossFade(std::string_view name, float seconds = 0.1f) {
    CrossFade(Hash(std::string(Layer) + std::string(name)), seconds);
  }

  StateInfo Current() const { return InfoOf(_now); }
  StateInfo Next() const { return InfoOf(_next); }  // while it fades to another state
  bool Fading() const { return _next.state != nullptr; }
  bool LeadsOn() const { return Fading() && _leadsOn; }  // by itself, because the clip is ending
  Ref<Clip> CurrentClip() const { return _now.clip; }

  void SetFloat(int32_t name, float value, float dampTime = 0, float seconds = 0);
  void SetBool(int32_t name, bool value) { _values[name] = value; }
  float Value(int32_t name) const;

  Ref<Object> Bone(std::string_view name) const;  // null when it has none of that name

  void Advance(float seconds);  // called in each frame
  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  struct Playing {
    std::shared_ptr<const AnimatorController::State> state;
    Ref<Clip> clip;
    double time = 0;               // seconds since it began, which may be days
    std::vector<int32_t> targets;  // of the clip's tracks
  };
  struct Target {
    std::string path;
    Ref<Object> object;
    Pose rest;
  };

  static void AdvanceAll();
  StateInfo InfoOf(const Playing& playing) const;
  Playing Begin(std::shared_ptr<const AnimatorController::State> state, float normalizedTime);
  std::shared_ptr<const AnimatorController::State> Find(int32_t state);
  void Move(Playing& playing, float seconds);
  void SampleInto(const Playing& playing, std::vector<Pose>& poses) const;
  int32_t TargetOf(const std::string& path);
  void Apply();
  void TakeReplacements();

  Playing _now, _next;
  float _fadeTime = 0, _fadeLength = 0;
  bool _leadsOn = false;
  std::vector<Pose> _frozen;  // the pose in which a fade began that interrupted another one
  std::vector<Target> _targets;
  std::vector<Pose> _poses, _nextPoses;
  std::unordered_map<int32_t, float> _values;
  uint32_t _replacements = 0;
};

// Plays single clips by name, for things that need no states.
class Animation final : public Component {
 public:
  static void Describe(Type<Animation>& type);

  std::vector<Ref<Clip>> clips;
  bool playsAtOnce = true;  // the first one, when it is switched on

  // Stops all others. False when there is no such clip.
  bool Play(const std::string& name);
  void PlayFirst();
  // Plays this clip when the current one has ended; at once if none is playing.
  void Queue(const std::string& name);
  void Stop();
  bool Playing() const { return _clip != nullptr; }

  void OnSwitchedOn() override;
  void OnFrame() override;

 private:
  Ref<Clip> FindClip(const std::string& name) const;
  void Begin(Ref<Clip> clip);
  void Apply();

  Ref<Clip> _clip;
  double _time = 0;
  std::vector<Ref<Clip>> _queue;
  std::vector<Ref<Object>> _targets;
};
