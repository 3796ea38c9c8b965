// Pays for the player's place when a tournament's week is over.
#include "server/Arena.h"
#include "server/Feature.h"
#include "server/Inbox.h"

namespace {

// The id of the text with the tournament's name.
std::string NameOf(const Call& call, const std::string& event) {
  const Json::Value maps = call.content.Record(
      "Campaign", call.content.Record("PvPEventData", event)["campaignId"].View())["Maps"];
  return maps.IsEmpty() ? "" : std::string(maps[0]["Name"].Text());
}

// The first hundred players can collect an additional reward.
void OfferPrize(const Call& call, const std::string& event, const ArenaBoard& board, int32_t rank) {
  constexpr int32_t winners = 100;
  if (rank > winners) return;
  call.player.User()["Leaderboards"]["expired"].Append(
      Json::Value::Object({{"id", event + "-" + std::to_string(board.Cycle())},
                           {"name", NameOf(call, event)},
                           {"userRank", rank},
                           {"count", board.Size()},
                           {"eligible", true},
                           {"rewards", PromiseOf(call.content, "loot_arena_hundred")}}));
}

// Sends the league's reward to the inbox, with the prize for a beaten match list if it was not collected.
void CloseCycle(const Call& call, const std::string& event, const Json::Value& state) {
  const ArenaBoard board(call, event, state["Cycle"].AsLong());
  const ArenaBoard::Place place = board.PlaceOf(call.player.Id());
  const Json::Value ladder = board.Ladder();
  if (place.league >= ladder.Size()) return;
  OfferPrize(call, event, board, place.rank);
  const Json::Value league = ladder[place.league];
  const Json::Value rewards = PromiseOf(call.content, league["LootTableRank"].View());
  const bool hasPrize = Arena::IsAllWon(state);
  for (const Json::Value reward : PromiseOf(call.content, hasPrize ? Arena::rewardOfAStreak : "").Elements())
    rewards.Append(reward);
  const Json::Value message = Json::Value::Object(
      {{"type", "PvPLeagueClaim"},
       {"priority", 3},
       {"from", NameOf(call, event)},
       {"subject", "arena_letter_subject"},
       {"header", "arena_letter_subject"},
       {"body", hasPrize ? "arena_letter_body_all_won" : "arena_letter_body"},
       {"buttonLabel", "letter_take"},
       {"unlocalizedTokens", Json::Value::Object({{"rank", place.rank}, {"trophies", place.score}})},
       {"localizedTokens", Json::Value::Object({{"league", league["LocTitle"]}})},
       {"rewards", rewards}});
  Inbox::Send(call.player, event + "-" + std::to_string(board.Cycle()), message, 0);
}

void CatchUp(Call& call) {
  const Json::Value events = call.player.Hidden("Arena");
  const int64_t cycle = ArenaBoard::CycleAt(call.content, call.now);
  for (const std::string& event : events.MemberNames()) {
    if (events[event]["Cycle"].AsLong() == cycle) continue;
    CloseCycle(call, event, events[event]);
    events.Remove(event);
  }
  const std::string last = call.player.Hidden("ArenaVisit")["Event"].Text();
  if (last.empty()) return;
  Arena::ShowTrophies(call.player, events.Has(last) ? ArenaBoard(call, last).ScoreOf(call.player.Id()) : 0);
}

Json::Value NoStandings(const Player&) {
  const Json::Value none =
      Json::Value::Object({{"current", Json::Value::Array()}, {"expired", Json::Value::Array()}});
  return Json::Value::Object({{"Leaderboards", none}});
}

const Feature feature({.name = "Arena", .initial = NoStandings, .catchUp = CatchUp});

}  // namespace
