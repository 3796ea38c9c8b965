#include "engine/drawing/Animator.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/World.h"
#include "json/Parser.h"
#include "json/Text.h"

namespace {

const Json::Registered<Animator> animator;
const Json::Registered<Animation> animation;

std::vector<Animator*> on;

Pose PoseOf(const Object& object) {
  return {object.LocalPosition(), object.LocalRotation(), object.LocalScale()};
}

void PutAt(Object& object, const Pose& pose) {
  object.SetLocalPlace(pose.position, pose.rotation, pose.scale);
}

// Calls the events in (from, to], even if loops end in between.
void TellEvents(Object& object, const Clip& clip, double from, double to) {
  if (to <= from) return;
  for (size_t i = 0; i < clip.events.size(); ++i) {
    const Clip::Event& event = clip.events[i];
    const double round = clip.loops ? std::floor((to - event.time) / clip.length) : 0;
    const double last = event.time + round * clip.length;
    if (round < 0 || last > to || last <= from) continue;
    if (event.text.empty()) {
      object.Send(event.operation);
    } else {
      object.Send(event.operation, event.text);
    }
  }
}

}  // namespace

// --- the controller

std::unique_ptr<AnimatorController> AnimatorController::Read(const Json::Value& file) {
  auto made = std::make_unique<AnimatorController>();
  if (file.Has("base")) {
    made->_base = Resources::Load<AnimatorController>(file["base"].Text());
    if (!made->_base) throw std::runtime_error("there is no base \"" + file["base"].Text() + "\"");
  }
  for (const auto [name, entry] : file["states"].Members()) {
    State state;
    state.name = name;
    state.id = Animator::Hash(std::string(Animator::Layer) + state.name);
    state.clip = entry["clip"].Text();
    state.speed = entry.Has("speed") ? entry["speed"].AsFloat() : 1;
    state.then = entry["then"].Text();
    state.unless = entry["unless"].Text();
    state.fade = entry.Has("fade") ? entry["fade"].AsFloat() : state.fade;
    made->_states.push_back(std::make_shared<const State>(std::move(state)));
  }
  made->_start = file["start"].Text();
  for (const auto [place, clip] : file["clips"].Members()) {
    const Ref<Clip> found = Resources::Load<Clip>(clip.Text());
    if (!found) Log::Error("Animator controller: there is no clip \"" + clip.Text() + "\"");
    made->_clips.emplace_back(place, found);
  }
  return made;
}

std::shared_ptr<const AnimatorController::State> AnimatorController::Find(int32_t id) const {
  for (const std::shared_ptr<const State>& state : _states) {
    if (state->id == id) return state;
  }
  return _base ? _base->Find(id) : nullptr;
}

std::shared_ptr<const AnimatorController::State> AnimatorController::Start() const {
  if (!_start.empty()) return Find(Animator::Hash(std::string(Animator::Layer) + _start));
  if (!_states.empty()) return _states.front();
  return _base ? _base->Start() : nullptr;
}

bool AnimatorController::HasPlace(const std::string& place) const {
  return std::ranges::find(_clips, place, &std::pair<std::string, Ref<Clip>>::first) != _clips.end();
}

Ref<Clip> AnimatorController::ClipAt(const std::string& place) const {
  const auto replaced = _replaced.find(place);
  if (replaced != _replaced.end() && replaced->second) return replaced->second;
  for (const auto& [name, clip] : _clips) {
    if (name == place) return clip;
  }
  return _base ? _base->ClipAt(place) : nullptr;
}

void AnimatorController::Replace(const std::string& place, Ref<Clip> clip) {
  if (clip) {
    _replaced[place] = std::move(clip);
  } else {
    _replaced.erase(place);
  }
  ++_replacements;
}

// --- the animator

void Animator::Describe(Type<Animator>& type) {
  type.Base<Component>();
  type.Field("controller", &Animator::controller);
  type.Field("begins", &Animator::begins);
  type.Field("beginsAt", &Animator::beginsAt);
  type.Field("speed", &Animator::speed);
  type.Field("humanoid", &Animator::humanoid);
  type.Field("alwaysMoves", &Animator::alwaysMoves);
}

int32_t Animator::Hash(std::string_view text) {
  uint32_t hash = 2166136261u;
  for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  return hash ? static_cast<int32_t>(hash) : 1;
}

void Animator::OnCreated() {
  static const bool once = [] {
    World::OnStep(Step::Animate, Action<>(&Animator::AdvanceAll));
    return true;
  }();
  static_cast<void>(once);
}

void Animator::OnSwitchedOn() {
  on.push_back(this);
  if (_now.state || !controller) return;
  std::shared_ptr<const AnimatorController::State> first =
      begins.empty() ? controller->Start() : Find(Hash(std::string(Layer) + begins));
  if (!first) return;
  _now = Begin(std::move(first), beginsAt);
  Apply();
}

void Animator::OnSwitchedOff() {
  std::erase(on, this);
}

void Animator::AdvanceAll() {
  const std::vector<Animator*> all = on;
  for (Animator* animator : all) {
    if (!animator->On()) continue;
    Guarded([&] { animator->Advance(Clock::FrameTime()); }, [&] { return animator->Owner().Path(); });
  }
}

std::shared_ptr<const AnimatorController::State> Animator::Find(int32_t id) {
  std::shared_ptr<const AnimatorController::State> state = controller ? controller->Find(id) : nullptr;
  if (!state && warnings && controller) {
    Log::Warning("Animator " + Owner().Path() + " has no state " + std::to_string(id));
  }
  return state;
}

Animator::Playing Animator::Begin(std::shared_ptr<const AnimatorController::State> state,
                                  float normalizedTime) {
  Playing playing;
  playing.clip = controller->ClipAt(state->clip);
  playing.state = std::move(state);
  if (!playing.clip) return playing;
  playing.time = normalizedTime * playing.clip->length;
  for (const Clip::Track& track : playing.clip->tracks) playing.targets.push_back(TargetOf(track.path));
  return playing;
}

int32_t Animator::TargetOf(const std::string& path) {
  const auto known = std::ranges::find(_targets, path, &Target::path);
  if (known != _targets.end()) return static_cast<int32_t>(known - _targets.begin());
  const Ref<Object> object = path.empty() ? Ref<Object>(&Owner()) : Owner().FindChild(path);
  _targets.push_back({path, object, object ? PoseOf(*object) : Pose()});
  return static_cast<int32_t>(_targets.size()) - 1;
}

void Animator::Play(int32_t id, float normalizedTime) {
  std::shared_ptr<const AnimatorController::State> state = Find(id);
  if (!state) return;
  _next = {};
  _frozen.clear();
  _now = Begin(std::move(state), normalizedTime);
  if (On()) Apply();
}

void Animator::CrossFade(int32_t id, float seconds) {
  std::shared_ptr<const AnimatorController::State> state = Find(id);
  if (!state) return;
  if (seconds <= 0 || !_now.state) return Play(id);
  if (_next.state) _frozen = _poses;
  _next = Begin(std::move(state), 0);
  _fadeTime = 0;
  _fadeLength = seconds;
  _leadsOn = false;
}

Animator::StateInfo Animator::InfoOf(const Playing& playing) const {
  if (!playing.state) return {};
  const float length = playing.clip ? playing.clip->length : 1;
  return {playing.state->id, static_cast<float>(playing.time / length), length};
}

void Animator::SetFloat(int32_t name, float value, float dampTime, float seconds) {
  float& now = _values[name];
  now = dampTime > 0 ? now + (value - now) * (1 - std::exp(-seconds / dampTime)) : value;
}

float Animator::Value(int32_t name) const {
  const auto found = _values.find(name);
  return found == _values.end() ? 0 : found->second;
}

Ref<Object> Animator::Bone(std::string_view name) const {
  const std::string wanted = Json::AsciiLower(name);
  Ref<Object> found;
  const_cast<Animator*>(this)->Owner().VisitTree([&](Object& object) {
    const std::string known = Json::AsciiLower(object.Name());
    if (!found && (known == wanted || known == "base_" + wanted)) found = &object;
    return !found;
  });
  return found;
}

void Animator::Move(Playing& playing, float seconds) {
  const double before = playing.time;
  playing.time += seconds * playing.state->speed;
  if (!playing.clip) return;
  if (!playing.clip->loops) playing.time = std::min<double>(playing.time, playing.clip->length);
  const Ref<Clip> clip = playing.clip;
  TellEvents(Owner(), *clip, before, playing.time);
}

void Animator::TakeReplacements() {
  const uint32_t replacements = controller->Replacements();
  if (std::exchange(_replacements, replacements) == replacements) return;
  for (Playing* playing : {&_now, &_next}) {
    if (!playing->state || controller->ClipAt(playing->state->clip) == playing->clip) continue;
    const float time = InfoOf(*playing).normalizedTime;
    *playing = Begin(playing->state, time);
  }
}

void Animator::Advance(float seconds) {
  if (!controller || !_now.state) return;
  TakeReplacements();
  seconds *= speed;
  Move(_now, seconds);
  if (_next.state) {
    Move(_next, seconds);
    _fadeTime += seconds;
    if (_fadeTime >= _fadeLength) {
      _now = std::exchange(_next, {});
      _frozen.clear();
    }
  } else if (_now.clip && !_now.clip->loops && !_now.state->then.empty()) {
    // The next state begins early enough for the fade to end with the clip.
    const AnimatorController::State& state = *_now.state;
    const bool held = !state.unless.empty() && Value(Hash(state.unless)) != 0;
    if (!held && _now.time >= _now.clip->length - std::min(state.fade, _now.clip->length / 2)) {
      CrossFade(state.then, state.fade);
      _leadsOn = true;
    }
  }
  if (!alwaysMoves) {
    const Ref<Renderer> renderer = Owner().GetInTree<Renderer>();
    if (renderer && !renderer->Seen()) return;
  }
  Apply();
}

void Animator::SampleInto(const Playing& playing, std::vector<Pose>& poses) const {
  poses.resize(_targets.size());
  for (size_t i = 0; i < _targets.size(); ++i) poses[i] = _targets[i].rest;
  if (!playing.clip) return;
  const float length = playing.clip->length;
  const auto time = static_cast<float>(playing.clip->loops ? std::fmod(playing.time, length) : playing.time);
  for (size_t i = 0; i < playing.targets.size(); ++i) {
    playing.clip->Sample(playing.clip->tracks[i], time, poses[playing.targets[i]]);
  }
}

void Animator::Apply() {
  SampleInto(_now, _poses);
  if (_next.state) {
    std::copy_n(_frozen.begin(), std::min(_frozen.size(), _poses.size()), _poses.begin());
    SampleInto(_next, _nextPoses);
    const float t = Clamp01(_fadeTime / _fadeLength);
    const float soft = t * t * (3 - 2 * t);
    for (size_t i = 0; i < _poses.size(); ++i) _poses[i] = Pose::Between(_poses[i], _nextPoses[i], soft);
  }
  for (size_t i = 0; i < _targets.size(); ++i) {
    if (_targets[i].object) PutAt(*_targets[i].object, _poses[i]);
  }
}

// --- single clips

void Animation::Describe(Type<Animation>& type) {
  type.Base<Component>();
  type.Field("clips", &Animation::clips);
  type.Field("playsAtOnce", &Animation::playsAtOnce);
  type.Operation("Play", &Animation::PlayFirst);
  type.Operation("Stop", &Animation::Stop);
}

Ref<Clip> Animation::FindClip(const std::string& name) const {
  for (const Ref<Clip>& clip : clips) {
    if (clip && clip->Name() == name) return clip;
  }
  return nullptr;
}

void Animation::Begin(Ref<Clip> clip) {
  _clip = std::move(clip);
  _time = 0;
  _targets.clear();
  if (!_clip) return;
  for (const Clip::Track& track : _clip->tracks) {
    _targets.push_back(track.path.empty() ? Ref<Object>(&Owner()) : Owner().FindChild(track.path));
  }
  Apply();
}

bool Animation::Play(const std::string& name) {
  const Ref<Clip> clip = FindClip(name);
  if (!clip) return false;
  _queue.clear();
  Begin(clip);
  return true;
}

void Animation::PlayFirst() {
  if (clips.empty()) return;
  _queue.clear();
  Begin(clips.front());
}

void Animation::Queue(const std::string& name) {
  const Ref<Clip> clip = FindClip(name);
  if (!clip) return;
  _clip ? _queue.push_back(clip) : Begin(clip);
}

void Animation::Stop() {
  _queue.clear();
  Begin(nullptr);
}

void Animation::OnSwitchedOn() {
  if (playsAtOnce && !_clip) PlayFirst();
}

void Animation::OnFrame() {
  if (!_clip) return;
  const Ref<Clip> clip = _clip;
  const double before = _time;
  _time += Clock::FrameTime();
  const bool ended = !clip->loops && _time >= clip->length;
  const bool next =
      clip->loops && !_queue.empty() && std::floor(_time / clip->length) > std::floor(before / clip->length);
  Apply();
  TellEvents(Owner(), *clip, before, _time);
  if (_clip != clip || !(ended || next)) return;  // an event may have begun another
  if (_queue.empty()) return Begin(nullptr);
  const Ref<Clip> following = _queue.front();
  _queue.erase(_queue.begin());
  Begin(following);
}

void Animation::Apply() {
  const float length = _clip->length;
  const auto time =
      static_cast<float>(_clip->loops ? std::fmod(_time, length) : std::min<double>(_time, length));
  for (size_t i = 0; i < _targets.size(); ++i) {
    if (!_targets[i]) continue;
    Pose pose = PoseOf(*_targets[i]);
    _clip->Sample(_clip->tracks[i], time, pose);
    PutAt(*_targets[i], pose);
  }
}

static const ResourceLoader loader(typeid(AnimatorController), ".animator.json",
                                   [](const std::string&, std::string bytes) {
                                     return AnimatorController::Read(Json::Parser::Parse(bytes));
                                   });
