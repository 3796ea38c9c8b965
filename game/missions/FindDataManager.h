#pragma once

#include "game/cellar/Listening.h"
#include "game/missions/find/UserFindData.h"

class OstrelApp;

// So many of an item at a rank are what the player is after.
struct SearchingForData {
  std::string ProtoId;
  int32_t Amount = 0;
  int32_t Rank = 0;
};

// Knows where things are to be found, and what the player is looking for: the screens of rewards say when
// some of it has been found.
class FindDataManager : public Tracked {
 public:
  static constexpr int32_t ShardRank = 1;  // of everything that has no rank

  std::optional<SearchingForData> CurrentProtoIdSearchingFor;

  void Setup(const OstrelApp& app);
  void Teardown();

  // From now on it is what the player is looking for. Nothing for an item that is to be found nowhere.
  std::optional<UserFindDataEntry> Find(const std::string& protoId, int32_t rank, int32_t findAmount);
  // What the store sells just now in which it is, or may be.
  std::vector<Offer> GetStoreOffers(const std::string& protoId, int32_t rank) const;
  void ClearCurrentProtoIdSearchingFor() { CurrentProtoIdSearchingFor.reset(); }

 private:
  Listening _heard;
};
