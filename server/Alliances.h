#pragma once

#include "server/Controller.h"

// The members of all alliances, their ranks, and the requests to join. This class does not check rights; the
// actions do. Some alliances consist of rivals, players that the server makes up ("AllianceRivals"). They
// accept everybody of a sufficient level, and now and then a rival asks to join a player's alliance.
class Alliances {
 public:
  enum Rank { Member, Officer, Leader };
  enum News { Joined, Rejected };  // not told to the player yet

  // Every alliance's id begins with this. The id is also the name of the alliance's chat channel.
  static constexpr std::string_view prefix = "alliance_";
  static bool IsChannel(std::string_view channel) { return channel.starts_with(prefix); }

  explicit Alliances(const Call& call);

  // What alliances cost, and their limits. The defaults are those of the game's AllianceConfigManager.
  static Json::Value Config(const Call& call);

  struct Place {
    std::string alliance;  // "" for none
    int64_t rank = Member;
    int64_t points = 0;  // contributed so far
    int64_t active = 0;
  };
  Place PlaceOf(const std::string& account);
  Place Mine() { return PlaceOf(_me); }
  Place MineIn(const std::string& alliance);  // a Refusal if the player is not in it

  // --- in the client's format; null if there is none
  Json::Value Info(const std::string& alliance);
  Json::Value UserOf(const std::string& account);
  Json::Value Entry(const std::string& alliance);  // in a list of alliances
  Json::Value Ranks(const std::string& alliance);  // [{id, rank}]
  static std::string_view NameOf(int64_t rank);

  std::vector<std::string> All();
  std::vector<std::string> Members(const std::string& alliance);  // the leader first, then by contribution
  std::vector<std::string> Named(const std::string& part);
  std::vector<std::string> Recommended(int32_t count);  // that would accept the player
  bool IsTaken(const std::string& name);
  bool IsFull(const std::string& alliance);
  bool IsRival(const std::string& account) { return !Rival(account).IsNull(); }
  int64_t ZealOf(const std::string& rival) { return Rival(rival)["Zeal"].AsLong(); }  // points per day
  Json::Value Inspect(const std::string& account);  // null if this is not a rival
  std::string LeaderOf(const std::string& alliance);

  // --- changes
  std::string Found(const std::string& name, const Json::Value& settings);  // the player becomes its leader
  void Change(const std::string& alliance, std::string_view setting, const Json::Value& value);
  void Dissolve(const std::string& alliance);
  void Join(const std::string& account, const std::string& alliance, Rank rank = Member);
  void Leave(const std::string& account);
  void SetRank(const std::string& account, int64_t rank);
  void Contribute(int64_t points);  // by the player

  // --- requests to join. A player has one at most.
  std::string AskedFor(const std::string& account);  // "" for none
  std::vector<std::string> Requests(const std::string& alliance);
  void Ask(const std::string& account, const std::string& alliance);
  void Withdraw(const std::string& account);

  void Tell(const std::string& account, News news);
  bool HasNews(News news);
  void ForgetNews(News news);

  // Lets rivals answer the player's request, and ask to join the alliance that the player runs.
  void CatchUp();

 private:
  Json::Value Rival(const std::string& account);
  Json::Value HeroesOf(const Json::Value& rival);
  bool IsGoodEnoughFor(const std::string& alliance) const;
  void AddRivals();
  void AnswerRequest();
  void SendWanderers();

  const Call& _call;
  const std::string _me;
  const Json::Value _rivals;
};
