#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

struct ProfileServices;

// What to do when the server refuses a request. Every request must say this, or it does not compile:
//
//   profile.SendProfileTransaction(controller, "Buy", body, bought, {this, &Shop::OnRefused});
//   profile.SendProfileTransaction(controller, "GetList", {}, listed, WhenRefused::Say({this, &Shop::Ask}));
class WhenRefused {
 public:
  using OnReply = Action<const Json::Value&>;

  // The sender's own callback. It gets null if the connection was lost; the player is told about that anyway.
  // An empty callback stands for the usual answer, as Say gives it.
  template <class... A>
  requires(sizeof...(A) > 0 && std::is_constructible_v<OnReply, A...>) WhenRefused(A&&... answer)
      : _answer(std::forward<A>(answer)...) {}

  // The usual answer: the player is told that it did not work, and can try again if there is an `askAgain`.
  static WhenRefused Say(Action<> askAgain = {}, const char* textId = "request_refused") {
    return {textId, std::move(askAgain)};
  }
  // For requests that nobody waits for: only writes a line to the log.
  static WhenRefused Note() { return {nullptr, Action<>()}; }

  void Run(const Json::Value& reason, const ProfileServices& services) const;

 private:
  WhenRefused(const char* textId, Action<> askAgain) : _textId(textId), _askAgain(std::move(askAgain)) {}

  OnReply _answer;
  const char* _textId = "request_refused";  // null for nothing
  Action<> _askAgain;
};
