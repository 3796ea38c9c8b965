#include "engine/services/Outside.h"

#include "engine/base/Log.h"
#include "engine/objects/World.h"

namespace {

std::vector<Action<>> answers;
std::vector<std::string> calls;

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
  calls.push_back(std::move(call));
}
const std::vector<std::string>& Outside::Calls() {
  return calls;
}
void Outside::ForgetCalls() {
  calls.clear();
}
