#pragma once

#include "game/inbox/letters/InboxTabContentHub.h"

class Grid;
class Label;
class ScrollView;
class Sprite;
class UIButton;
struct InboxForumItem;

// A signpost: a picture, two lines of text, and a button that leads somewhere.
class InboxForumItemHub final : public Component {
 public:
  static void Describe(Type<InboxForumItemHub>& type);

  void Setup(const InboxForumItem& data);
  void OnClickedGoButton();

 private:
  Ref<UIButton> button;
  Ref<Label> title, byline;
  Ref<Sprite> image;
  std::string _targetUri;
};

// The tab with the signposts, which come from the configuration.
class InboxForumsHub final : public InboxTabContentHub {
 public:
  static void Describe(Type<InboxForumsHub>& type);

  void Setup(const Json::Value& state) override { _state = state; }
  void OnBecameActive() override;
  void OnBecameInactive() override;

 private:
  Ref<Grid> grid;
  Ref<ScrollView> scrollView;
  Ref<InboxForumItemHub> itemTemplate;

  Json::Value _state;
  std::vector<Ref<InboxForumItemHub>> _items;
};
