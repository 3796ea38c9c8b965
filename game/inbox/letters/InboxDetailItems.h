#pragma once

#include "engine/objects/Object.h"
#include "game/inbox/letters/InboxDisplayFormatManager.h"

class Grid;
class InboxMessage;
class Label;
class ScrollView;
class SmartUITexture;
class Widget;

// One part of a letter's body.
class InboxDetailItem : public Component {
 public:
  using Format = InboxDisplayFormatManager::Format;
  using Message = std::shared_ptr<InboxMessage>;
  static void Describe(Type<InboxDetailItem>& type) { type.Base<Component>(); }

  Action<> onResized;

  virtual bool Setup(const Format& format, const Message& data) = 0;  // false if it has nothing to show
  virtual void OnUpdate() {}
};

class InboxDetailText final : public InboxDetailItem {
 public:
  static void Describe(Type<InboxDetailText>& type);
  bool Setup(const Format& format, const Message& data) override;

 private:
  Ref<Label> text;
};

// A picture in its own width, but never wider than a letter.
class InboxDetailImage final : public InboxDetailItem {
 public:
  static void Describe(Type<InboxDetailImage>& type);
  bool Setup(const Format& format, const Message& data) override;

 private:
  void OnImageLoaded(Widget& widget);

  Ref<SmartUITexture> image;
  int32_t maxImageWidth = 480;
  float _requestedAspect = 0;  // height by width; 0 keeps the picture's own
};

// A row of rewards, with a text above it that changes once they have been claimed.
class InboxDetailRewards final : public InboxDetailItem {
 public:
  static void Describe(Type<InboxDetailRewards>& type);
  bool Setup(const Format& format, const Message& data) override;
  void OnUpdate() override;

 private:
  using Convert = std::function<std::string(const std::string&)>;
  void InitializeHeaderData(const Json::Value& args);
  bool TrySetupHeaderStrings(const std::string& unclaimed, const std::string& claimed,
                             const Convert& convert);
  void SetHeaderText();

  Ref<Grid> rewardsGrid;
  Ref<ScrollView> rewardsScrollView;
  Ref<Label> rewardsHeader;

  Message _data;
  bool _previouslyClaimed = false;
  std::string _claimedHeader, _unclaimedHeader;
};

class InboxDetailSpacer final : public InboxDetailItem {
 public:
  static void Describe(Type<InboxDetailSpacer>& type);
  bool Setup(const Format& format, const Message& data) override;

 private:
  Ref<Widget> widget;
};
