#include "engine/services/Outside.h"

#include "engine/base/Log.h"
#include "engine/objects/World.h"

namespace {

constexpr size_t mostReports = 200;

std::vector<Action<>> answers;
std::vector<std::string> calls;
std::deque<Outside::Report> reports;

void AnswerAll() {
  for (const Action<>& answer : std::exchange(answers, {})) {
    Guarded([&] { answer(); }, [] { return std::string("an outside service's answer"); });
  }
}

}  // namespace

void Outside::Answer(Action<> answer) {
  [[maybe_unused]] static const bool listed = (World::OnStep(Step::Outside, AnswerAll), true);
  answers.push_back(std::move(answer));
}

void Outside::Note(std::string call) {
  if (calls.size() == mostReports) calls.erase(calls.begin());
  calls.push_back(std::move(call));
}
const std::vector<std::string>& Outside::Calls() {
  return calls;
}

void Outside::Keep(Report report) {
  if (reports.size() == mostReports) reports.pop_front();
  reports.push_back(std::move(report));
}
const std::deque<Outside::Report>& Outside::Reports() {
  return reports;
}

void Outside::ForgetCalls() {
  calls.clear();
  reports.clear();
}
