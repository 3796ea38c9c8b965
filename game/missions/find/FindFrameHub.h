#pragma once

#include "engine/objects/Layout.h"
#include "game/cellar/Listening.h"
#include "game/cellar/Moment.h"
#include "game/ui/framework/ScreenOf.h"
#include "game/ui/framework/flow/Screens.h"

class FindElementHub;
class FindMaterialHub;
class FindShardHub;
class Grid;
class HeroAbilitiesHub;
class Label;
class ScrollView;
class UserFindDataEntry;

// What is sought, and why.
struct FindFrameHubParam {
  std::string findType;  // "Shard" or "Material"
  std::string findId;
  int32_t findRank = 1;    // of a material
  int32_t findAmount = 1;  // how many are needed in all
  std::string findCharId;  // the prototype of the hero whom it is for
  int32_t findScrollIndex = -1;
  int32_t findMissingAmount = 0;
  bool showGameItemBuyButton = false;

  Screens::Arguments ToQuery() const;
  static FindFrameHubParam FromQuery(const Json::Value& query);
};

// Tells where a shard or a material is to be had, and leads there.
//
//   FindFrameHub::Show({.findType = "Shard", .findId = shard, .findAmount = 30, .findCharId = hero});
class FindFrameHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "find.ui";
  static constexpr EventName<bool> HideLockedBattlesEvent{"HideLockedBattles"};
  static void Describe(Type<FindFrameHub>& type);

  static void Show(const FindFrameHubParam& param);

  const FindFrameHubParam& Param() const { return _param; }
  void UpdateFindData(int32_t index);  // which card to come back to
  void OnHideLockedBattlesClicked();
  void OnBioClicked();

  void OnEnter(const Json::Value& query) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  void Listen();
  void OnSchedules(const IEvent& event);
  void OnEventOpened();
  void OnOffersRenewed();
  void IntroduceStranger();
  void ShowTopBar();
  void ShowSources();
  void GenerateFindElements(UserFindDataEntry& entry);
  void OnElementExpired(FindElementHub& element);
  void RefreshFindElements();
  void AskForCounters();
  void Say(const char* textId);
  void SayIfNothingIsLeft();

  Ref<ScrollView> scrollView;
  Ref<Grid> grid;
  Ref<Object> elementTemplate;
  Ref<FindShardHub> shardHub;
  Ref<FindMaterialHub> materialHub;
  Ref<Label> unavailableLabel;
  Ref<Object> ShowLockedButton, HideLockedButton;
  Ref<Object> bioButton;               // for a hero whom the player does not own yet
  Ref<HeroAbilitiesHub> abilitiesHub;  // and his moves

  FindFrameHubParam _param;
  Json::Value _jsonParams;
  std::vector<Ref<FindElementHub>> _elements;
  Moment _dayEnds;  // and the battles' counts begin anew
  bool _refreshOccured = false, _hidingLockedBattles = false;
  Listening _heard;
};
