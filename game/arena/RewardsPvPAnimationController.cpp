#include "game/arena/RewardsPvPAnimationController.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/ui/kit/rewards/RewardsFlowData.h"

static const Json::Registered<RewardsPvPAnimationController> registered;

namespace {

constexpr float step = 0.2f, afterStep = 0.14f, tallyTime = 0.6f;

// The trophies of one side, and where they come from.
struct Score {
  int32_t total, gain, bonus, heroBonus;  // the total does not include heroBonus
  int32_t Base() const { return gain - bonus; }
};

Score ScoreOf(const BattleResultData& result, bool isPlayer) {
  if (!isPlayer) return {result.DefenderVictoryPointCount, result.DefenderVictoryPointGain, 0, 0};
  return {result.AttackerVictoryPointCount, result.AttackerVictoryPointGain,
          result.AttackerTotalBonusPoints(), result.AttackerCharacterBonusPointGain};
}

int32_t Part(int32_t whole, float t) {
  return static_cast<int32_t>(std::nearbyint(static_cast<float>(whole) * t));
}

std::string Plus(const char* color, int32_t points) {
  return points == 0 ? "" : std::string(" [") + color + "] (+" + Culture::Format(points) + ")";
}

std::string GainText(int32_t points) {
  return points < 0 ? " [FF0000] (" + Culture::Format(points) + ")" : Plus("00FF00", points);
}

void SetVPLabelWithScores(Label& label, int32_t score, int32_t gain, int32_t starBonus, int32_t heroBonus) {
  label.SetText((score < 1 ? "0" : Culture::Format(score)) + GainText(gain) + Plus("767EBD", heroBonus) +
                Plus("FFDB32", starBonus));
}

void SetLabelWithScore(Label& label, int32_t score) {
  label.SetText("(+" + Culture::Format(score) + ")");
}

int32_t PointsOfStar(const BattleResultData& result, size_t star) {
  return star < result.AttackerVictoryPointBonusList.size() ? result.AttackerVictoryPointBonusList[star] : 0;
}

}  // namespace

void RewardsPvPAnimationController::Describe(Type<RewardsPvPAnimationController>& type) {
  type.Base<TallyAnimationController>();
  JSON_FIELDS(RewardsPvPAnimationController, playerVPPoints, opponentVPPoints, newLeague, StarLabels);
}

const BattleResultData& RewardsPvPAnimationController::Results() const {
  return *_data->battleResults;
}

void RewardsPvPAnimationController::SetScaledVictoryPointsLabel(Label& label, const BattleResultData& result,
                                                                bool isPlayer, float t) {
  const Score score = ScoreOf(result, isPlayer);
  const int32_t gain = Part(score.Base(), t), heroes = Part(score.heroBonus, t);
  label.SetText(Culture::Format(score.total - score.gain + gain + heroes) + GainText(gain) +
                Plus("767EBD", heroes));
}

void RewardsPvPAnimationController::ShowFinalState() {
  TallyAnimationController::ShowFinalState();
  const Score score = ScoreOf(Results(), true);
  SetVPLabelWithScores(*playerVPPoints, score.total + score.heroBonus, score.Base(), score.bonus,
                       score.heroBonus);
  SetScaledVictoryPointsLabel(*opponentVPPoints, Results(), false, 1);
  newLeague->SetAlpha(1);
  newLeague->Owner().SetLocalScale(Vec3(1));
}

// --- the animation

Routine RewardsPvPAnimationController::Play(Action<> callback) {
  PrepareStage();
  TitleContainer->Owner().SetLocalPosition({0, 170, 0});  // above the stars, which stay where they are
  newLeague->SetAlpha(0);
  ShowStarPoints();
  co_await StrikeTitle();
  co_await BringOnStars();
  co_await Seconds(1);  // to read what each star is worth
  co_await RaiseBody();
  co_await Tally();
  co_await CollectStarPoints();
  co_await StampNewLeague();
  co_await BringOnRewards();
  co_await BringOnReturnButton();
  callback();
}

void RewardsPvPAnimationController::ShowStarPoints() {
  for (size_t star = 0; star < StarLabels.size(); ++star) {
    const int32_t points = PointsOfStar(Results(), star);
    StarLabels[star]->Owner().SetActive(points > 0);
    SetLabelWithScore(*StarLabels[star], points);
  }
}

Routine RewardsPvPAnimationController::Tally() {
  const bool anyGain = Results().AttackerVictoryPointGain != 0 || Results().DefenderVictoryPointGain != 0;
  for (float left = tallyTime; anyGain && left > 0; left -= Clock::FrameTime()) {
    const float t = 1 - left / tallyTime;
    SetScaledVictoryPointsLabel(*playerVPPoints, Results(), true, t);
    SetScaledVictoryPointsLabel(*opponentVPPoints, Results(), false, t);
    co_await NextFrame();
  }
  if (anyGain) {
    SetScaledVictoryPointsLabel(*playerVPPoints, Results(), true, 1);
    SetScaledVictoryPointsLabel(*opponentVPPoints, Results(), false, 1);
  }
  co_await Seconds(afterStep);
}

// Counts from the last star to the first.
Routine RewardsPvPAnimationController::CollectStarPoints() {
  const Score score = ScoreOf(Results(), true);
  const int32_t before = score.total - score.bonus + score.heroBonus;
  int32_t collected = 0;
  for (size_t star = StarLabels.size(); score.bonus + score.heroBonus > 0 && star-- > 0;) {
    const bool isEarned = static_cast<int32_t>(star) < Results().CombatRating();
    const int32_t points = isEarned ? PointsOfStar(Results(), star) : 0;
    for (float left = tallyTime; points > 0 && left > 0; left -= Clock::FrameTime()) {
      const int32_t moved = Part(points, 1 - left / tallyTime);
      SetVPLabelWithScores(*playerVPPoints, before + collected + moved, score.Base(), collected + moved,
                           score.heroBonus);
      SetLabelWithScore(*StarLabels[star], points - moved);
      co_await NextFrame();
    }
    collected += points;
    SetVPLabelWithScores(*playerVPPoints, before + collected, score.Base(), collected, score.heroBonus);
    StarLabels[star]->Owner().SetActive(false);
    Fade(*Stars[star], 0, 0.15f);
    co_await Seconds(afterStep);
  }
  Fade(*StarContainer, 0, 0.15f);
}

// The badge lands, and a copy of it grows and fades.
Routine RewardsPvPAnimationController::StampNewLeague() {
  if (Results().NewLeagueName.empty()) co_return;
  newLeague->SetAlpha(1);
  newLeague->Owner().SetLocalScale(Vec3(4));
  Scale(*newLeague, 1, step);
  co_await Seconds(step);
  const Ref<Object> wave = Object::Copy(newLeague->Owner(), newLeague->Owner().Parent().Get());
  Scale(*wave->Get<Widget>(), 1.2f, 0.12f);
  Fade(*wave->Get<Widget>(), 0, 0.12f);
  co_await Seconds(0.12f + afterStep);
  Object::Destroy(wave);
}
