#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"

class InboxMessage;
class Label;
class Sprite;
class UIButton;
struct ColorConfig;

// A letter in the list. If it expires, it shows the time left, and changes its color towards the end.
class InboxItemCellHub final : public Component {
 public:
  using Message = std::shared_ptr<InboxMessage>;
  static void Describe(Type<InboxItemCellHub>& type);

  void Setup(const Message& data, const Action<const Ref<InboxItemCellHub>&>& onSelected);
  const Message& Data() const { return _data; }
  void SetSelected(bool selected);
  void MarkRead();
  void OnClicked() { _onSelected(this); }

  void OnFrame() override;

 private:
  using ColorRef = std::shared_ptr<const ColorConfig>;
  void UpdateCellVisualState();
  void UpdateCellTimer();
  void Paint(const ColorConfig& from, const ColorConfig& to, float t);
  Routine FadeToDanger(float duration);

  Ref<Label> subject, from, date, expires;
  Ref<UIButton> background;
  Ref<Sprite> icon, unread;
  SpriteId unreadSprite, readSprite, selectedSprite;

  Message _data;
  Action<const Ref<InboxItemCellHub>&> _onSelected;
  bool _selected = false;
  int64_t _previousTimeRemaining = 0;
  ColorRef _safeTimerColor, _dangerTimerColor, _expiredTimerColor;
};
