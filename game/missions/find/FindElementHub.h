#pragma once

#include "game/missions/find/UserFindData.h"

class FindBattleElementHub;
class FindFrameHub;
class Label;
class Sprite;

// The part of a card that belongs to its kind of source.
struct IFindElement {
  virtual ~IFindElement() = default;
  virtual const IUserFindData* FindData() const = 0;
  virtual bool OnElementClick() = 0;  // false if there is nothing to do
};

// One source on the where-to-find screen: a card with its name, how often it gives, and how long it lasts.
class FindElementHub final : public Component {
 public:
  static void Describe(Type<FindElementHub>& type);

  Action<FindElementHub&> onExpired;  // once

  void SetupBattle(FindFrameHub& hub, int32_t index, std::shared_ptr<const UserFindBattleData> battle);
  Ref<FindBattleElementHub> Battle() const { return battleHub; }
  const IUserFindData* FindData() const { return _currentElement ? _currentElement->FindData() : nullptr; }
  void Expire();
  void OnClick();

  void SetTitle(const std::string& text);
  void SetDescription(const std::string& text);
  void SetPercentage(float chance);                   // says how likely it is, in a word
  void SetNotificationText(const std::string& text);  // "" hides it
  void SetNotificationTimeRemaining(int64_t seconds, bool battleLocked);

 private:
  Ref<Label> title, description, percentage;
  Ref<Sprite> notificationSprite;
  Ref<Label> notificationLable;
  Ref<FindBattleElementHub> battleHub;
  Ref<Sprite> normalSprite, hardSprite;
  // later: storeHub with specialSprite: a FindStoreElementHub, for the offers of the store

  IFindElement* _currentElement = nullptr;  // a component of this card
  Ref<FindFrameHub> _findFrame;
  int32_t _findElementIndexInList = 0;
};
