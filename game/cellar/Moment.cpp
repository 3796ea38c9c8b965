#include "game/cellar/Moment.h"

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/cellar/ServerTime.h"

namespace {

constexpr int64_t day = 86400;  // seconds
constexpr double patience = 5;

std::vector<Moment*> waiting;

}  // namespace

void Moment::At(int64_t serverTime, Action<> call) {
  Cancel();
  _time = serverTime;
  _notBefore = serverTime > ServerTime::Now ? 0 : Clock::SinceStart() + patience;
  _isQuestion = false;
  _call = std::move(call);
  waiting.push_back(this);
}

void Moment::Ask(int64_t serverTime, Action<> question) {
  At(serverTime, std::move(question));
  _isQuestion = true;
}

void Moment::Cancel() {
  std::erase(waiting, this);
}

bool Moment::IsAnswerDue() {
  return std::ranges::any_of(
      waiting, [](const Moment* moment) { return moment->_isQuestion && moment->_notBefore > 0; });
}

int64_t Moment::EndOfDay() {
  return (ServerTime::Now / day + 1) * day;
}

// Whoever is called may ask for another moment, or take one away.
void Moment::CallDue() {
  const int64_t now = ServerTime::Now;
  const auto isDue = [now](const Moment* moment) {
    return moment->_time <= now && moment->_notBefore <= Clock::SinceStart();
  };
  for (auto due = std::ranges::find_if(waiting, isDue); due != waiting.end();
       due = std::ranges::find_if(waiting, isDue)) {
    Moment& moment = **due;
    const Action<> call = moment._call;
    moment._isQuestion ? moment.Ask(now, call) : moment.Cancel();
    Guarded(call, [] { return "what was to be done at a moment"; });
  }
}
