#include "game/bot/BotRun.h"

#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"
#include "game/common/OstrelApp.h"

namespace {

constexpr std::chrono::minutes longestStep{4};

}  // namespace

BotRun::BotRun(const std::string& program)
    : _strategy(Json::Create<ISmokeStrategy>(program)), _patience(Wall::now() + longestStep) {}

BotRun::~BotRun() = default;

void BotRun::Begin() {
  const Ref<Object> host = OstrelApp::Host();
  if (host && OstrelApp::Instance()) _bot = &SmokeTool::AddSmokeToolToObjectUsingStrategy(*host, *_strategy);
}

std::optional<BotRun::End> BotRun::Update() {
  if (!_bot) Begin();
  const std::string standing = _bot ? " at " + _bot->Standing() : " before there was an application";
  if (const auto result = _bot ? _bot->Result() : std::nullopt) {
    const bool succeeded = *result == SmokeTool::SmokeResult::Success;
    return End{succeeded, succeeded ? _bot->Failures() : "it failed" + standing};
  }
  if (_bot && std::exchange(_stepsDone, _bot->StepsDone()) != _bot->StepsDone())
    _patience = Wall::now() + longestStep;
  if (Wall::now() > _patience) return End{false, "its time ran out" + standing};
  return std::nullopt;
}
