#pragma once

#include "engine/objects/Layout.h"
#include "game/cellar/Listening.h"
#include "game/cellar/Moment.h"
#include "game/heroes/FindFrameHubParam.h"
#include "game/ui/framework/ScreenOf.h"

class FindElementHub;
class FindMaterialHub;
class FindShardHub;
class Grid;
class HeroAbilitiesHub;
class Label;
class ScrollView;
class UserFindDataEntry;

// Shows where the player can get a shard or a material, and leads there.
class FindFrameHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = FindFrameHubParam::UIKey;
  static constexpr EventName<bool> HideLockedBattlesEvent{"HideLockedBattles"};
  static void Describe(Type<FindFrameHub>& type);

  const FindFrameHubParam& Param() const { return _param; }
  void UpdateFindData(int32_t index);  // remembers the card to come back to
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
  void HideLockedBattles(bool hides);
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
  Ref<HeroAbilitiesHub> abilitiesHub;  // and that hero's moves

  FindFrameHubParam _param;
  Json::Value _jsonParams;
  std::vector<Ref<FindElementHub>> _elements;
  Moment _dayEnds;  // when the counts of battles start again
  bool _refreshOccured = false, _hidingLockedBattles = false;
  Listening _heard;
};
