#pragma once

#include "game/cellar/Listening.h"
#include "game/missions/find/UserFindData.h"

class OstrelApp;

// The item that the player is looking for, its rank, and how many are needed.
struct SearchingForData {
  std::string ProtoId;
  int32_t Amount = 0;
  int32_t Rank = 0;
};

// Knows where items can be found, and which one the player is looking for. The screens that show rewards use
// this to tell how much of it the player has found.
class FindDataManager : public Tracked {
 public:
  static constexpr int32_t ShardRank = 1;  // for everything without a rank

  std::optional<SearchingForData> CurrentProtoIdSearchingFor;

  void Setup(const OstrelApp& app);
  void Teardown();

  // Remembers that the player is looking for this item. Returns nothing if it cannot be found anywhere.
  std::optional<UserFindDataEntry> Find(const std::string& protoId, int32_t rank, int32_t findAmount);
  // The store's present offers that are this item or may contain it.
  std::vector<Offer> GetStoreOffers(const std::string& protoId, int32_t rank) const;
  void ClearCurrentProtoIdSearchingFor() { CurrentProtoIdSearchingFor.reset(); }

 private:
  Listening _heard;
};
