#include "game/cellar/Moment.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/cellar/ServerTime.h"

namespace {

constexpr int64_t secondsPerDay = 86400;
constexpr double patience = 5;

std::vector<Moment*> moments;

}  // namespace

void Moment::At(int64_t serverTime, Action<> call) {
  Cancel();
  _time = serverTime;
  _notBefore = serverTime > ServerTime::Now ? 0 : Clock::SinceStart() + patience;
  _isQuestion = false;
  _call = std::move(call);
  moments.push_back(this);
}

void Moment::Ask(int64_t serverTime, Action<> question) {
  At(serverTime, std::move(question));
  _isQuestion = true;
}

void Moment::Cancel() {
  std::erase(moments, this);
}

bool Moment::IsAnswerDue() {
  return std::ranges::any_of(
      moments, [](const Moment* moment) { return moment->_isQuestion && moment->_notBefore > 0; });
}

int64_t Moment::EndOfDay() {
  return (ServerTime::Now / secondsPerDay + 1) * secondsPerDay;
}

// A callback may set or cancel other moments, so each one is followed by a new search.
void Moment::CallDue() {
  const int64_t now = ServerTime::Now;
  const auto isDue = [now](const Moment* moment) {
    return moment->_time <= now && moment->_notBefore <= Clock::SinceStart();
  };
  for (auto due = std::ranges::find_if(moments, isDue); due != moments.end();
       due = std::ranges::find_if(moments, isDue)) {
    Moment& moment = **due;
    const Action<> call = moment._call;
    moment._isQuestion ? moment.Ask(now, call) : moment.Cancel();
    Guarded(call, [] { return "what was to be done at a moment"; });
  }
}
