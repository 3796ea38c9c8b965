#pragma once

#include "engine/base/Action.h"

// Calls back at a certain server time, such as the end of the day, of an offer or of a mission. It calls
// once, in the first frame after that time, even if the game was in the background until then:
//
//   _end.At(offer.endTime, {this, &StoreHub::AskForOffers});
//
// Use this to wait for a certain time, instead of counting frames or seconds.
class Moment {
 public:
  Moment() = default;
  Moment(const Moment&) = delete;
  ~Moment() { Cancel(); }

  // Replaces the earlier moment. If the time has already passed, it calls after a few seconds. Otherwise code
  // that asks the server for the next moment, and gets the same one again, would ask in every frame.
  void At(int64_t serverTime, Action<> call);
  // For a request to the server, which may be refused or lost. It calls again every few seconds, until the
  // answer has come and the next moment is set.
  void Ask(int64_t serverTime, Action<> question);
  void Cancel();

  static bool IsAnswerDue();  // a request is waiting for its answer, and will be repeated

  static int64_t EndOfDay();  // midnight, UTC
  static void CallDue();      // once a frame

 private:
  int64_t _time = 0;
  double _notBefore = 0;  // by the game's own clock, not the server's
  bool _isQuestion = false;
  Action<> _call;
};
