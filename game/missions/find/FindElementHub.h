#pragma once

#include "game/missions/find/UserFindData.h"

class FindBattleElementHub;
class FindFrameHub;
class FindStoreElementHub;
class Label;
class Sprite;

// The part of a card that depends on the kind of source.
struct IFindElement {
  virtual ~IFindElement() = default;
  virtual const IUserFindData* FindData() const = 0;
  virtual bool OnElementClick() = 0;  // returns false if there is nothing to do
};

// One source of the item, as a card: its name, how likely it gives the item, and how much time is left.
class FindElementHub final : public Component {
 public:
  static void Describe(Type<FindElementHub>& type);

  Action<FindElementHub&> onExpired;  // runs only once

  void SetupBattle(FindFrameHub& hub, int32_t index, std::shared_ptr<const UserFindBattleData> battle);
  void SetupStore(FindFrameHub& hub, int32_t index, std::shared_ptr<const UserFindStoreData> offer);
  Ref<FindBattleElementHub> Battle() const;  // null on the card of an offer
  const IUserFindData* FindData() const { return _currentElement ? _currentElement->FindData() : nullptr; }
  void Remember();  // as the card to come back to later
  void Expire();
  void OnClick();

  void SetTitle(const std::string& text);
  void SetDescription(const std::string& text);
  void SetPercentage(float chance);                   // shows the chance in words
  void SetNotificationText(const std::string& text);  // "" hides it
  void SetNotificationTimeRemaining(int64_t seconds, bool battleLocked);

 private:
  void Begin(FindFrameHub& hub, int32_t index, IFindElement& element, const Ref<Sprite>& frame);

  Ref<Label> title, description, percentage;
  Ref<Sprite> notificationSprite;
  Ref<Label> notificationLable;
  Ref<FindBattleElementHub> battleHub;
  Ref<FindStoreElementHub> storeHub;
  Ref<Sprite> normalSprite, hardSprite, specialSprite;  // specialSprite is for drawn offers

  IFindElement* _currentElement = nullptr;  // a component of this card
  Ref<FindFrameHub> _findFrame;
  int32_t _findElementIndexInList = 0;
};
