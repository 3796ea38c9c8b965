#pragma once

#include "engine/base/Tracked.h"
#include "json/Value.h"

// Listens for messages that the engagement service shows over the game.
class IEngagementMessageListener {
 public:
  virtual ~IEngagementMessageListener() = default;
  virtual void OnShow(const std::string& format) = 0;
  virtual void OnShowing(const std::string& format) = 0;
  virtual void OnDismiss(const std::string& format) = 0;
};

// Listens for presses on buttons of these messages that have an action for the game.
class IEngagementButtonListener {
 public:
  virtual ~IEngagementButtonListener() = default;
  virtual void OnAction(const std::string& customAction) = 0;
};

// Listens for taps on notifications.
class IEngagementPushListener {
 public:
  virtual ~IEngagementPushListener() = default;
  virtual void OnOpenedFromPushNotification(const Json::Value& payload) = 0;
};

// Sends messages and notifications to players. The built-in version shows messages only through ShowMessage.
class Engagement {
 public:
  struct Settings {
    int32_t appId = 0;
    std::string apiKey;
    std::string userId;
    std::string appStore;
    std::string eventsAddress, contentAddress;
    bool push = false;
    std::string pushSenderId;
    std::string pushTitle;
    std::string pushIcon;              // "" for the system's own look
    std::optional<int32_t> pushColor;  // red * 65536 + green * 256 + blue
    std::string pushChannel;           // "" for none
  };

  static void Start(Settings settings);
  static const std::optional<Settings>& Started();
  static void Stop();  // as if the process were new
  static void SetMessageListener(const Ref<IEngagementMessageListener>& listener);
  static void SetButtonListener(const Ref<IEngagementButtonListener>& listener);
  static void SetPushListener(const Ref<IEngagementPushListener>& listener);
  static void SetPushToken(const std::string& token);

  // Reports what the player does, to Outside::Reports. Payload and properties are objects of texts.
  static void NamedEvent(const std::string& name, const Json::Value& payload);
  static void UserUpdate(const Json::Value& properties);
  static void Purchase(const std::string& item, const std::string& currency, int32_t cost, int32_t quantity);
  static void CurrencyGiven(const std::string& currency, double amount);
  static void StorePurchase(const std::string& product, double price, const std::string& currency,
                            const std::string& purchaseData, const std::string& signature);

  // Simulate a message that opens, a press on its button, and its end. Listeners are called in a later frame.
  static void ShowMessage(const std::string& format);
  static void PressButton(const std::string& customAction);
  static void DismissMessage(const std::string& format);
};
