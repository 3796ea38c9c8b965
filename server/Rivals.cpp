#include "server/Rivals.h"

#include <charconv>
#include <numeric>

#include "server/Player.h"

namespace {

constexpr std::string_view prefix = "rival-";

// A new player's team has three heroes.
int32_t TeamSizeAt(double stage) {
  return stage < 0.02 ? 2 : stage < 0.06 ? 3 : Player::placesInATeam;
}

// The rank that a hero of this level has.
int32_t RankAt(const Json::Value& ranks, int32_t level) {
  int32_t rank = 1;
  while (rank + 1 < ranks.Size() && ranks[rank]["MaxLevel"].AsInt() < level) ++rank;
  return rank;
}

Json::Value Trained(const Content& content, const std::string& id, std::string_view prototype,
                    int32_t level) {
  const int32_t rank = RankAt(content.Table("HeroStats")[prototype], level);
  const Json::Value hero = NewHero(content, id, prototype, rank, 0);
  hero.SetItem("Level", level);
  const Json::Value gearLevels = content.Table("GearLevel");
  int32_t gear = 1;
  while (gear < gearLevels.Size() && gearLevels[gear][0].AsInt() < level) ++gear;
  hero.SetItem("GearLevel", gear);
  for (const std::string& piece : hero["Gear"].MemberNames()) hero["Gear"].SetItem(piece, gear);
  return hero;
}

}  // namespace

std::string Rivals::IdOf(int32_t number) {
  return std::string(prefix) + std::to_string(number);
}

std::optional<int32_t> Rivals::NumberOf(std::string_view id) {
  int32_t number = -1;
  if (!id.starts_with(prefix)) return std::nullopt;
  id.remove_prefix(prefix.size());
  const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
  if (error != std::errc() || end != id.data() + id.size() || number < 0 || number >= count)
    return std::nullopt;
  return number;
}

// FNV-1a with a final mixing step, so that neighboring numbers give different results.
double Rivals::Chance(std::string_view question, int64_t a, int64_t b) {
  uint64_t hash = 14695981039346656037u;
  const auto take = [&hash](uint64_t byte) { hash = (hash ^ byte) * 1099511628211u; };
  for (const char letter : question) take(static_cast<uint8_t>(letter));
  for (const int64_t number : {a, b}) {
    for (int shift = 0; shift < 64; shift += 8) take(static_cast<uint64_t>(number) >> shift & 0xFF);
  }
  hash = (hash ^ hash >> 32) * 0x9E3779B97F4A7C15u;
  hash ^= hash >> 29;
  return static_cast<double>(hash >> 11) / 9007199254740992.0;
}

Json::Value Rivals::Card(const Content& content, int32_t number) {
  const double stage = static_cast<double>(number) / count;
  const auto highest = static_cast<double>(content.Table("HeroLevelCost")["PlayerLevel"].Size() - 1);
  const int32_t level = 1 + static_cast<int32_t>(stage * highest);

  const Json::Value company = content.Table("CharacterIndex")["OwnableCharacters"];
  std::vector<int32_t> drawn(company.Size());
  std::iota(drawn.begin(), drawn.end(), 0);
  std::ranges::sort(drawn, {}, [number](int32_t hero) { return Chance("hero", number, hero); });
  const Json::Value heroes = Json::Value::Array();
  for (int32_t i = 0; i < std::min<int32_t>(TeamSizeAt(stage), std::ssize(drawn)); ++i) {
    const std::string id = IdOf(number) + "-" + std::to_string(i + 1);
    heroes.Append(Trained(content, id, company[drawn[i]].View(), std::max(level - i, 1)));
  }

  // Each name is combined with each byname before a pair is repeated.
  const Json::Value names = content.Table("Rivals")["names"], bynames = content.Table("Rivals")["bynames"];
  const std::string name = names.IsEmpty() || bynames.IsEmpty()
                               ? IdOf(number)
                               : names[number * 7 % names.Size()].Text() + " " +
                                     bynames[(number * 5 + number / names.Size()) % bynames.Size()].Text();
  return Json::Value::Object(
      {{"userID", IdOf(number)}, {"userName", name}, {"Level", level}, {"Characters", heroes}});
}

int32_t Rivals::OfStrength(const Content& content, int64_t strength) {
  // The server has one content, which does not change while it runs.
  static const std::vector<int64_t> strengths = [&content] {
    std::vector<int64_t> all;
    for (int32_t number = 0; number < count; ++number)
      all.push_back(StrengthOf(content, Card(content, number)["Characters"]));
    return all;
  }();
  const auto found = std::ranges::find_if(strengths, [strength](int64_t one) { return one >= strength; });
  return std::min(static_cast<int32_t>(found - strengths.begin()), count - 1);
}

int64_t StrengthOf(const Content& content, const Json::Value& heroes) {
  double strength = 0;
  for (const Json::Value hero : heroes.Elements()) {
    const Json::Value ranks = content.Table("HeroStats")[hero["ProtoID"].View()];
    const int32_t rank = hero["Rank"].AsInt();
    if (rank < 0 || rank >= ranks.Size()) continue;
    const Json::Value row = ranks[rank];
    for (const std::string stat : {"Str", "Agi", "Sta", "Int"})
      strength += row[stat + "Base"].AsFloat() + row[stat + "Mod"].AsFloat() * hero["Level"].AsFloat();
  }
  return std::llround(strength);
}
