#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/cellar/Event.h"

// Finds alliances, and asks to join them. For officers, it also answers such requests. Replies are passed on
// as events.
class AllianceJoinController : public Tracked {
 public:
  // The screens use the same entries as the lists, and note in them where a request was made.
  using Entry = std::shared_ptr<AllianceSearchData>;
  using Entries = std::vector<Entry>;

  static constexpr EventName<Entries> OnGetRecommendations{"OnGetRecommendations"};
  static constexpr EventName<Entry> OnGetRequestData{"OnGetRequestData"};  // null without a request
  static constexpr EventName<Entries> OnSearchCallback{"OnSearchCallback"};
  static constexpr EventName<Entry> OnMakeRequest{"OnMakeRequest"};
  static constexpr EventName<> OnCancelRequest{"OnCancelRequest"};
  static constexpr EventName<std::vector<AllianceUserData>> OnRequestListSuccessAction{
      "OnRequestListSuccess"};
  // With the id of the player who asks, or with the reason as a text for players.
  static constexpr EventName<std::string> OnAcceptRequestSuccessAction{"OnAcceptRequestSuccess"};
  static constexpr EventName<std::string> OnAcceptRequestFailureAction{"OnAcceptRequestFailure"};
  static constexpr EventName<std::string> OnRejectRequestSuccessAction{"OnRejectRequestSuccess"};
  static constexpr EventName<std::string> OnRejectRequestFailureAction{"OnRejectRequestFailure"};

  void Setup();
  void Teardown();

  const Entries& GetSearchList() const { return searchList; }
  const Entries& GetRecommendedList() const { return recommendedList; }
  const Entry& GetRequest() const { return request; }        // the player's own; null for none
  Entry GetAllianceInfo(std::string_view allianceId) const;  // from the last replies; null if not in them
  void ClearSearchData() { searchList.clear(); }

  void GetRecommendations(int32_t recommendations);
  void Search(const std::string& searchString);
  void MakeRequest(const std::string& allianceId);
  void CancelRequest(const std::string& allianceId);

  void GetRequestList(const std::string& allianceId);
  void AcceptRequest(const std::string& userId, const std::string& allianceId, int32_t currentMemberCount);
  void RejectRequest(const std::string& userId, const std::string& allianceId);

 private:
  using OnReply = Action<const Json::Value&>;
  // If the request fails, this shows the reason.
  void Send(const char* action, const Json::Value& body, const OnReply& success);
  void Answer(const char* action, const std::string& userId, const std::string& allianceId,
              const OnReply& replied);

  Entries searchList, recommendedList;
  Entry request;
  bool waiting = false;  // for recommendations
};
