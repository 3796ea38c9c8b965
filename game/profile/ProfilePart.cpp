#include "game/profile/ProfilePart.h"

namespace {

// Later parts depend on earlier ones. Parts that are not listed here load last.
constexpr std::string_view order[] = {
    "SuperteamManager", "MissionManager", "OutpostManager",   "MessageManager",       "HarvestManager",
    "MapStateManager",  "PvPNodeManager", "BattleLogManager", "BattlePreviewManager", "LeaderboardManagerV2",
    "PvPMatchManager",  "ChatManager",    "PlayersStore",
};

// By their place in the order.
std::map<size_t, Profile::Parts::Entry>& Entries() {
  static std::map<size_t, Profile::Parts::Entry> entries;
  return entries;
}

}  // namespace

size_t Profile::Parts::Enlist(Entry entry) {
  static size_t last = std::size(order);
  const size_t listed = std::ranges::find(order, entry.name) - order;
  const size_t place = listed < std::size(order) ? listed : last++;
  Entries()[place] = std::move(entry);
  return place;
}

Profile::Parts::Parts(Profile& profile)
    : _profile(profile), _parts(Entries().empty() ? 0 : Entries().rbegin()->first + 1) {}

void* Profile::Parts::At(size_t place) {
  if (!_parts[place]) _parts[place] = Entries().at(place).make(_profile);
  return _parts[place].get();
}

void Profile::Parts::Setup() {
  for (const auto& [place, entry] : Entries()) entry.setUp(At(place), _profile);
}

void Profile::Parts::Load(const Json::Value& user) {
  for (const auto& [place, entry] : Entries()) entry.load(At(place), _profile, user);
}

void Profile::Parts::Hear(const Json::Value& reply) {
  for (const auto& [place, entry] : Entries()) entry.hear(At(place), reply);
}

void Profile::Parts::Teardown() {
  for (const auto& [place, entry] : Entries()) entry.tearDown(At(place));
}
