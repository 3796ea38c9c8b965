#pragma once

#include "engine/base/Action.h"

// A moment ahead, by the server's time: the day's end, an offer's, a mission's. It calls once, in the first
// frame that finds it passed, also after the game was put away:
//
//   _end.At(offer.endTime, {this, &StoreHub::AskForOffers});
//
// Whoever waits for a moment keeps one of these, and counts no frames or seconds.
class Moment {
 public:
  Moment() = default;
  Moment(const Moment&) = delete;
  ~Moment() { Cancel(); }

  // In place of the earlier one. What has passed already calls after a few seconds, so that who asks the
  // server for the next one and hears of the same does not ask in every frame.
  void At(int64_t serverTime, Action<> call);
  // For a question to the server, which may refuse it or never hear it: it is put again every few seconds,
  // until whoever has the answer sets the next moment.
  void Ask(int64_t serverTime, Action<> question);
  void Cancel();

  static bool IsAnswerDue();  // a question has been put, and will be again until it is answered

  static int64_t EndOfDay();  // the server's day ends at midnight, UTC
  static void CallDue();      // once a frame

 private:
  int64_t _time = 0;
  double _notBefore = 0;  // by the clock of the game, which the server does not set
  bool _isQuestion = false;
  Action<> _call;
};
