#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/cellar/Event.h"

// Finding an alliance and asking to join it; and, for its officers, answering those who ask. Answers come as
// events.
class AllianceJoinController : public Tracked {
 public:
  // The lists share their entries with the screens, which note in them where a request began.
  using Entry = std::shared_ptr<AllianceSearchData>;
  using Entries = std::vector<Entry>;

  static constexpr EventName<Entries> OnGetRecommendations{"OnGetRecommendations"};
  static constexpr EventName<Entry> OnGetRequestData{"OnGetRequestData"};  // null: the player asks nobody
  static constexpr EventName<Entries> OnSearchCallback{"OnSearchCallback"};
  static constexpr EventName<Entry> OnMakeRequest{"OnMakeRequest"};
  static constexpr EventName<> OnCancelRequest{"OnCancelRequest"};
  static constexpr EventName<std::vector<AllianceUserData>> OnRequestListSuccessAction{
      "OnRequestListSuccess"};
  // With the asking player's id, or with the reason, ready to show.
  static constexpr EventName<std::string> OnAcceptRequestSuccessAction{"OnAcceptRequestSuccess"};
  static constexpr EventName<std::string> OnAcceptRequestFailureAction{"OnAcceptRequestFailure"};
  static constexpr EventName<std::string> OnRejectRequestSuccessAction{"OnRejectRequestSuccess"};
  static constexpr EventName<std::string> OnRejectRequestFailureAction{"OnRejectRequestFailure"};

  void Setup();
  void Teardown();

  const Entries& GetSearchList() const { return searchList; }
  const Entries& GetRecommendedList() const { return recommendedList; }
  const Entry& GetRequest() const { return request; }        // whom the player has asked; null for nobody
  Entry GetAllianceInfo(std::string_view allianceId) const;  // of the last answers; null if they had none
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
  // Without success the reason is shown.
  void Send(const char* action, const Json::Value& body, const OnReply& success);
  void Answer(const char* action, const std::string& userId, const std::string& allianceId,
              const OnReply& replied);

  Entries searchList, recommendedList;
  Entry request;
  bool waiting = false;  // for recommendations
};
