#include "tools/pack/Staging.h"

#include "json/Text.h"
#include "tools/pack/Shots.h"
#include "tools/pack/ThereAre.h"

namespace {

using Json::Value;

constexpr int32_t turnFrames = 6;      // to look at a target, and away again
constexpr int32_t recoveryFrames = 6;  // at a clip's end, while the next state fades in
constexpr int32_t heldFrames = 13;     // from the last blow to the hop home
constexpr int32_t recoilFrames = 4;
constexpr int32_t omenFrames = 12;
constexpr int32_t cinematicTail = 33;  // a killed target has fallen by then
constexpr float slowMotion = 0.25f;
constexpr float suddenFade = 0.03f;  // seconds, for the fade into being hit
constexpr float bodyRadius = 0.25f, closest = 1.05f;

enum class When { Start, Swing, Blows, Arrivals, Omen, LastArrival };
struct EffectWord {
  const char* word;
  When when;
  const char *from, *fromBone, *to, *toBone;
};
constexpr EffectWord effectWords[] = {
    {"rise", When::Start, "Actor", "", "Actor", ""},
    {"gather", When::Start, "Actor", "WeaponTip", "Actor", "WeaponTip"},
    {"swing", When::Swing, "Actor", "WeaponTip", "Actor", "WeaponTip"},
    {"flash", When::Blows, "Actor", "WeaponTip", "Actor", "WeaponTip"},
    {"missile", When::Blows, "Actor", "WeaponTip", "Target", "Base_Chest"},
    {"hit", When::Arrivals, "Target", "Base_Chest", "Target", "Base_Chest"},
    {"omen", When::Omen, "Target", "", "Target", ""},
    {"under", When::LastArrival, "Target", "", "Target", ""},
    {"self", When::LastArrival, "Actor", "", "Actor", ""},
};
constexpr std::string_view otherWords[] = {
    "act",   "way",  "from",    "to",       "reach", "faces",  "recoil",   "flight",  "lands", "react",
    "shake", "hold", "appears", "vanishes", "lasts", "camera", "distance", "follows", "scale"};

Value WithManner(const Value& staging, const Value& manners, int32_t depth = 0) {
  const std::string manner = staging["manner"].Text();
  if (!manner.empty() && (!manners.Has(manner) || depth > manners.Size()))
    throw std::runtime_error("there is no manner \"" + manner + "\"" + ThereAre(manners.MemberNames()));
  const Value whole = manner.empty() ? Value::Object() : WithManner(manners[manner], manners, depth + 1);
  for (const auto [word, value] : staging.Members()) {
    if (word == "manner") continue;
    if (!std::ranges::count(otherWords, word) && !std::ranges::count(effectWords, word, &EffectWord::word))
      throw std::runtime_error("a staging has no \"" + std::string(word) + "\"" +
                               ThereAre(effectWords, &EffectWord::word) + ThereAre(otherWords));
    whole.SetItem(word, value);
  }
  return whole;
}

class TimelineMaker {
 public:
  TimelineMaker(Value staging, Value rules, const Staging::Player& player)
      : _staging(std::move(staging)),
        _rules(std::move(rules)),
        _player(player),
        _way(_staging["way"].Text()) {
    if (!_staging["act"].IsNull()) _act = player.timingOf(_staging["act"].View());
    if (_act.blows.empty()) _act.blows = {1};
    _reach =
        _staging["reach"].IsNull() ? std::max(_act.reach + bodyRadius, closest) : _staging["reach"].AsFloat();
  }

  Staging::Made Make(const std::string& cameraPath) {
    Approach();
    MarkCues();
    Act();
    Return();
    AddEffects();
    AddImpact();
    AddVisibility();
    return {_timeline, IsCinematic() ? AddCamera(cameraPath) : Value()};
  }

 private:
  bool IsCinematic() const { return !_staging["camera"].IsNull(); }
  bool Unless(const char* word) const { return _staging[word].IsNull() || _staging[word].AsBoolean(); }
  int32_t At(const char* word) const { return _cues.FrameOf(_staging[word].View()); }
  int32_t Hit() const { return _cues.FrameOf("hit"); }

  Value Add(const char* kind, int32_t frame, std::initializer_list<Json::Member> fields = {}) {
    if (!_timeline.Has(kind)) _timeline.SetItem(kind, Value::Array());
    const Value node = Value::Object(fields);
    node.SetItem("startFrame", std::max(frame, 0));
    _timeline[kind].Append(node);
    return node;
  }

  // --- the figure

  struct Goal {
    const char* attachment;
    float distance;
    const char* facing;
  };
  static constexpr Goal home{"Actor", 0, "TeamFacing"};
  Goal Poised() const { return {"Actor", 0, Unless("faces") ? "Target" : "TeamFacing"}; }
  Goal AtTarget() const { return {"Target", _reach, "Target"}; }

  Value Move(int32_t frame, int32_t frames, const std::string& state, const char* motion, Goal goal) {
    return Add("characterAnimation", frame,
               {{"frames", frames},
                {"state", state},
                {"motion", motion},
                {"attachment", goal.attachment},
                {"extraOffset", goal.distance},
                {"facing", goal.facing}});
  }

  // Adds a whole state after the previous ones.
  void Then(const char* state, const char* motion, Goal goal) {
    const int32_t frames = _player.timingOf(state).frames;
    Move(_now, frames, state, motion, goal);
    _now += frames;
  }

  void Approach() {
    if (_way.empty() || _way == "lunge") return;
    if (_way != "dash" && _way != "leap") throw std::runtime_error("there is no way \"" + _way + "\"");
    Then(_way == "dash" ? "DashStart" : "LeapStart", "MoveSmooth", Poised());
    AddDust(_now);
    Then(_way == "dash" ? "DashMiddle" : "LeapMiddle", "Move", AtTarget());
    if (_way == "leap") AddDust(_now);
  }

  void MarkCues() {
    const int32_t blow = _now + _act.blows.back(), hit = blow + _staging["flight"].AsInt();
    const int32_t clipEnd = _now + std::max(_act.frames - recoveryFrames, 0);
    _cues.frames = {{"start", _now},
                    {"swing", _now + _act.swing},
                    {"first", _now + _act.blows.front()},
                    {"blow", blow},
                    {"hit", hit},
                    {"end", IsCinematic()  ? hit + cinematicTail
                            : _way.empty() ? std::max(clipEnd, hit)
                                           : std::min(clipEnd, blow + heldFrames)}};
    if (!_staging["lasts"].IsNull()) _cues.frames["end"] = At("lasts");
  }

  void Act() {
    const std::string state = _staging["act"].IsNull() ? "None" : _staging["act"].Text();
    const int32_t start = std::exchange(_now, _cues.FrameOf("end"));
    if (const float recoil = _staging["recoil"].AsFloat(); recoil > 0) {
      Move(start, recoilFrames, state, "MoveCubicEaseOut", {"Actor", recoil, "TeamFacing"})
          .SetItem("crossFadeDuration", suddenFade);
    } else if (_way.empty() || _way == "lunge") {
      Move(start, std::min(turnFrames, _now), state, IsCinematic() ? "Instant" : "MoveSmooth", Poised());
    } else {
      Move(start, _now - start, state, "Instant", AtTarget());
    }
    if (_way != "lunge") return;
    AddDust(At("from"));
    Move(At("from"), At("to") - At("from"), "None", "MoveSmooth", AtTarget());
  }

  void Return() {
    if (!_way.empty()) {
      Then("Fly", "MoveSmooth", home);
      Move(_now, 2, "DashEnd", "Instant", home);
      return;
    }
    const int32_t frames =
        std::min(_staging["recoil"].IsNull() ? turnFrames : 2 * turnFrames, _now - recoilFrames);
    if (frames > 0) Move(_now - frames, frames, "None", "MoveSmooth", home);
  }

  void AddVisibility() {
    if (!_staging["appears"].IsNull()) Add("visibility", At("appears"), {{"visibility", true}});
    if (!_staging["vanishes"].IsNull()) Add("visibility", At("vanishes"), {{"visibility", false}});
  }

  // --- effects

  std::vector<int32_t> FramesOf(When when) const {
    const int32_t start = _cues.FrameOf("start");
    if (when == When::Start) return {start};
    if (when == When::Omen) return {Hit() - omenFrames};
    if (when == When::LastArrival) return {Hit()};
    // Each blow has a swing as long as the first one's.
    const int32_t shift = when == When::Swing      ? _act.swing - _act.blows.front()
                          : when == When::Arrivals ? _staging["flight"].AsInt()
                                                   : 0;
    std::vector<int32_t> frames;
    for (const int32_t blow : _act.blows) frames.push_back(start + blow + shift);
    return frames;
  }

  bool IsTinted(std::string_view effect) const {
    for (const Value beginning : _rules["tinted"].Elements()) {
      if (effect.starts_with(beginning.View())) return !_player.accent.empty();
    }
    return false;
  }

  void AddEffect(const std::string& effect, int32_t frame, const EffectWord& place) {
    const Value node = Add("vfx", frame,
                           {{"prefab", "template:" + _rules["effects"].Text() + "/" + effect + ":VFXBase"},
                            {"startAttachment", place.from},
                            {"startBone", place.fromBone},
                            {"endAttachment", place.to},
                            {"endBone", place.toBone}});
    if (IsTinted(effect)) node.SetItem("colorTint", _player.accent);
    if (std::string_view(place.word) == "missile") node.SetItem("arrivesIn", _staging["flight"].AsInt());
  }

  void AddDust(int32_t frame) {
    if (_rules.Has("dust")) AddEffect(_rules["dust"].Text(), frame, effectWords[0]);
  }

  void AddEffects() {
    for (const EffectWord& place : effectWords) {
      const Value named = _staging[place.word];
      const Value effects = named.IsString() ? Value::Array({named}) : named;
      for (const Value effect : effects.Elements()) {
        for (const int32_t frame : FramesOf(place.when)) AddEffect(effect.Text(), frame, place);
      }
    }
  }

  // --- the blow

  void AddImpact() {
    for (const int32_t frame :
         _staging["react"].IsNull() ? std::vector<int32_t>() : FramesOf(When::Arrivals)) {
      const std::string reaction = (frame == Hit() ? _staging["react"] : _rules["flinch"]).Text();
      Add("hitReact", frame, {{"hitReactOverridePrefab", std::string(Staging::CommonFolder) + reaction}});
    }
    if (Unless("lands")) Add("applyDamage", Hit());
    if (const int32_t frames = _staging["hold"].AsInt(); frames > 0)
      Add("applySpeedModifier", Hit() + 1,
          {{"frames", frames}, {"speedModifier", slowMotion}, {"instigator", "All"}});
    if (const float shake = _staging["shake"].AsFloat(); shake > 0) {
      const Value data =
          Value::Object({{"strength", shake}, {"speed", 34}, {"complexity", 1}, {"instability", 0.5f}});
      Add("cameraShake", Hit(), {{"frames", 8}, {"data", data}});
    }
  }

  // The camera's places are relative to the middle of the targets, with z in the direction of the blow.
  Value AddCamera(const std::string& path) {
    const bool follows = _staging["follows"].AsBoolean();
    const float distance = follows ? 0.01f : _staging["distance"].AsFloat();
    const char* attachment = follows ? "IgnoreTargetRotation" : "Target";
    Add("cameraAnimation", 0,
        {{"frames", _cues.FrameOf("end")},
         {"cameraPrefab", path},
         {"sourceAttachment", attachment},
         {"targetAttachment", attachment},
         {"distance", distance}});

    const auto actorAt = [&](float frame) {
      const float way = _way == "lunge" ? InverseLerp(float(At("from")), float(At("to")), frame) : 0;
      return Vec3(0, 0, follows ? 0 : -SmoothStep(distance, _reach, way));
    };
    const float scale = _staging["scale"].IsNull() ? 1 : _staging["scale"].AsFloat();
    return FlightOf(_staging["camera"],
                    {_cues, actorAt, scale, FramesOf(When::Arrivals), _staging["shake"].AsFloat()});
  }

  const Value _staging, _rules;
  const Staging::Player& _player;
  const std::string _way;
  Timing _act;
  float _reach = 0;
  Cues _cues;
  int32_t _now = 0;  // how far the figure's states have been laid out
  const Value _timeline = Value::Object();
};

}  // namespace

int32_t Cues::FrameOf(std::string_view cue) const {
  const size_t sign = std::min(cue.find_first_of("+-"), cue.size());
  const auto named = frames.find(cue.substr(0, sign));
  const std::optional<float> shift = sign == cue.size() ? 0 : Json::ParseFloat(cue.substr(sign + 1));
  if (named == frames.end() || !shift)
    throw std::runtime_error("there is no frame \"" + std::string(cue) + "\"");
  return named->second + RoundToInt(cue.substr(sign).starts_with('-') ? -*shift : *shift);
}

Staging::Made Staging::Make(const Json::Value& staging, const Json::Value& rules, const Player& player,
                            const std::string& cameraPath) {
  return TimelineMaker(WithManner(staging, rules["manners"]), rules, player).Make(cameraPath);
}
