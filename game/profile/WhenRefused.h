#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

struct ProfileServices;

// What becomes of a request that the server refuses. Without a word for it a request does not compile:
//
//   profile.SendProfileTransaction(controller, "Buy", body, bought, {this, &Shop::OnRefused});
//   profile.SendProfileTransaction(controller, "GetList", {}, listed, WhenRefused::Say({this, &Shop::Ask}));
class WhenRefused {
 public:
  using OnReply = Action<const Json::Value&>;

  // The sender's own answer. It gets null after a lost line, of which the player is told anyway. One that is
  // empty is the common answer.
  template <class... A>
  requires(sizeof...(A) > 0 && std::is_constructible_v<OnReply, A...>) WhenRefused(A&&... answer)
      : _answer(std::forward<A>(answer)...) {}

  // The common one: the player reads that it did not work, and may have the screen ask again.
  static WhenRefused Say(Action<> askAgain = {}, const char* textId = "request_refused") {
    return {textId, std::move(askAgain)};
  }
  // For what nobody waits for: a line in the log.
  static WhenRefused Note() { return {nullptr, Action<>()}; }

  void Run(const Json::Value& reason, const ProfileServices& services) const;

 private:
  WhenRefused(const char* textId, Action<> askAgain) : _textId(textId), _askAgain(std::move(askAgain)) {}

  OnReply _answer;
  const char* _textId = "request_refused";  // null for nothing
  Action<> _askAgain;
};
