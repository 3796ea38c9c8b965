#include "tools/pack/Act.h"

#include <set>
#include <sstream>

#include "json/Parser.h"
#include "tools/pack/ThereAre.h"

namespace {

struct Word {
  std::string_view name;
  int32_t numbers = 3;
};

// In the order of the channels.
constexpr std::array<Word, static_cast<size_t>(Channel::Count)> channelWords = {
    {{"turn"},  {"air"},      {"hips"},    {"waist"},   {"spine"},   {"head"},    {"right"},
     {"rgrip"}, {"left"},     {"lgrip"},   {"join", 2}, {"rfoot"},   {"rtoes"},   {"lfoot"},
     {"ltoes"}, {"wings", 2}, {"draw", 1}, {"wind", 2}, {"down", 1}, {"lids", 1}, {"gaze", 2}}};

constexpr int32_t deepestPose = 8;
constexpr size_t mostBooks = 8;

// A figure that holds a pose must not look like a statue.
void SinkFurther(Stance& held, const Stance& before) {
  constexpr float further = 0.05f;
  for (const Channel channel : {Channel::Waist, Channel::Spine, Channel::Head, Channel::Right,
                                Channel::RightGrip, Channel::Left, Channel::LeftGrip}) {
    held[channel] += (held[channel] - before[channel]) * further;
  }
}

// Goes smoothly through all keys, without going beyond them in between.
template <class ValueOf>
float Through(const std::vector<Act::Key>& keys, size_t next, float t, ValueOf valueOf) {
  const auto rise = [&](size_t to) {
    return (valueOf(keys[to]) - valueOf(keys[to - 1])) /
           static_cast<float>(keys[to].frame - keys[to - 1].frame);
  };
  const auto slope = [&](size_t i) {
    if (i == 0 || i + 1 == keys.size()) return 0.0f;
    const float before = rise(i), after = rise(i + 1);
    return before * after <= 0 ? 0.0f : 2 * before * after / (before + after);
  };
  const float span = static_cast<float>(keys[next].frame - keys[next - 1].frame), t2 = t * t, t3 = t2 * t;
  const float arriving = keys[next].lands ? rise(next) * 1.3f : slope(next);
  return valueOf(keys[next - 1]) * (2 * t3 - 3 * t2 + 1) + slope(next - 1) * span * (t3 - 2 * t2 + t) +
         valueOf(keys[next]) * (3 * t2 - 2 * t3) + arriving * span * (t3 - t2);
}

// The foot is lifted before it leaves its place, and comes down onto the new one from above.
Vec3 Step(Vec3 from, Vec3 to, float t) {
  const float far = Length(Vec2(to.x - from.x, to.z - from.z));
  const float lift = far > 0 ? std::min(4 + far * 0.2f, 14.0f) : 0;
  Vec3 place = Lerp(from, to, SmoothStep(0, 1, t));
  place.y = std::max(place.y, lift * std::sqrt(std::max(std::sin(t * Pi), 0.0f)));
  return place;
}

}  // namespace

Stance Act::At(int32_t frame) const {
  const auto after = std::ranges::upper_bound(keys, frame, {}, &Key::frame);
  if (after == keys.end()) return keys.back().stance;
  const auto next = static_cast<size_t>(after - keys.begin());
  const Key &from = keys[next - 1], &to = keys[next];
  const float t = static_cast<float>(frame - from.frame) / static_cast<float>(to.frame - from.frame);

  Stance now;
  for (size_t channel = 0; channel < now.channels.size(); ++channel) {
    for (int axis = 0; axis < 3; ++axis) {
      now.channels[channel][axis] =
          Through(keys, next, t, [=](const Key& key) { return key.stance.channels[channel][axis]; });
    }
  }
  for (const Channel hand : {Channel::Right, Channel::Left}) {
    now[hand] = Normalize(now[hand]) *
                Through(keys, next, t, [=](const Key& key) { return Length(key.stance[hand]); });
  }
  for (const Channel foot : {Channel::RightFoot, Channel::LeftFoot}) {
    now[foot] = Step(from.stance[foot], to.stance[foot], t);
  }
  return now;
}

Json::Value Repertoire::Find(const char* section, const std::string& name) const {
  for (const Json::Value& book : _books) {
    if (book[section].Has(name)) return book[section][name];
  }
  std::set<std::string> known;
  for (const Json::Value& book : _books) {
    for (const auto [each, written] : book[section].Members()) known.emplace(each);
  }
  throw std::runtime_error("there is no \"" + name + "\" among the " + section + ThereAre(known));
}

void Repertoire::Change(Stance& stance, std::istream& words, int32_t depth) const {
  if (depth > deepestPose) throw std::runtime_error("a pose is made of itself");
  for (std::string word; words >> word;) {
    const bool adds = word.starts_with('+');
    const auto known = std::ranges::find(channelWords, std::string_view(word).substr(adds), &Word::name);
    if (known == channelWords.end()) {
      if (word == "stand") stance = {};
      std::istringstream pose(Find("poses", word == "stand" ? "stance" : word).Text());
      Change(stance, pose, depth + 1);
      continue;
    }
    Vec3 numbers(0);
    for (int32_t i = 0; i < known->numbers; ++i) {
      if (!(words >> numbers[i])) throw std::runtime_error("\"" + word + "\" lacks a number");
    }
    Vec3& channel = stance[static_cast<Channel>(known - channelWords.begin())];
    channel = adds ? channel + numbers : numbers;
  }
}

Act::Key Repertoire::ReadKey(const std::string& line, Act& act) const {
  std::istringstream words(line);
  Act::Key key{.stance = act.keys.back().stance};
  if (!(words >> key.frame) || (key.frame <= act.Frames() && (key.frame != 0 || act.keys.size() > 1)))
    throw std::runtime_error("a later frame is expected");
  key.swings = words.peek() == '>';
  key.lands = words.peek() == '!';
  if (key.swings || key.lands) words.ignore();

  if (line.ends_with(" again")) {
    act.loops = true;
    key.stance = act.keys.front().stance;
  } else if (line.find(' ') != line.npos) {
    Change(key.stance, words, 0);
  } else if (act.keys.size() > 1) {
    SinkFurther(key.stance, act.keys[act.keys.size() - 2].stance);
  }
  return key;
}

Act Repertoire::Read(const std::string& name) const {
  Act act;
  std::istringstream standing("stand");
  Change(act.keys.emplace_back().stance, standing, 0);
  for (const Json::Value line : Find("acts", name).Elements()) {
    try {
      const Act::Key key = ReadKey(line.Text(), act);
      if (key.frame == 0) act.keys.clear();
      act.keys.push_back(key);
    } catch (const std::runtime_error& problem) {
      throw std::runtime_error("act \"" + name + "\", \"" + line.Text() + "\": " + problem.what());
    }
  }
  if (act.Frames() == 0) throw std::runtime_error("act \"" + name + "\" takes no time");
  return act;
}

Repertoire RepertoireOf(const Json::Value& figure,
                        const std::function<Json::Value(const std::string&)>& read) {
  std::vector<Json::Value> books = {figure};
  for (std::string manner = figure["manner"].Text(); !manner.empty(); manner = books.back()["like"].Text()) {
    const std::string file = "acts/" + manner + ".json";
    if (books.size() > mostBooks) throw std::runtime_error(file + ": it is like itself");
    books.push_back(read(file));
  }
  return Repertoire(std::move(books));
}
