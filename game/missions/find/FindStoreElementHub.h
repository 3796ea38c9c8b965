#pragma once

#include "game/missions/find/FindElementHub.h"

class SmartUITexture;
class UIButton;
class Widget;

// An offer of the store with the item. A tap opens the offer.
class FindStoreElementHub final : public Component, public IFindElement {
 public:
  static void Describe(Type<FindStoreElementHub>& type);

  void Setup(FindElementHub& elementHub, std::shared_ptr<const UserFindStoreData> source);
  const IUserFindData* FindData() const override { return _storeData.get(); }
  bool OnElementClick() override;
  void OnFrame() override;

 private:
  void ShowTimeLeft();

  Ref<SmartUITexture> storeTextureFore;
  Ref<Widget> itemRewardContainer;  // for drawn offers, which have no picture
  Ref<UIButton> buyButton;

  std::shared_ptr<const UserFindStoreData> _storeData;
  Ref<FindElementHub> _elementHub;
  int64_t _endTime = 0, _shownRemaining = -1;  // in server time; an _endTime of 0 means never
};
