#include "game/common/HelpersTexts.h"
#include "engine/base/Log.h"
#include "engine/device/Culture.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/Moment.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/session/NetworkManager.h"

namespace {

constexpr int64_t day = 86400;

const LocalizationManager& Texts() {
  return App().GetLocalizationManager();
}

void Replace(std::string& text, std::string_view what, std::string_view by) {
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
    text.replace(at, what.size(), by);
}

std::string TwoDigits(int64_t number) {
  return (number < 10 ? "0" : "") + std::to_string(number);
}

std::string Unit(const LocalizationManager& loc, const char* id) {
  return loc.T(id) + " ";
}

}  // namespace

std::string Helpers::GetNumberWithAbbreviation(int64_t value, std::string_view defaultNumberFormat) {
  struct Size {
    int64_t from;
    int64_t steps;  // per unit: 10 for one decimal, 100 for two
    const char* format;
    const char* suffix;
  };
  constexpr Size sizes[] = {{1'000'000'000, 100, Files::TwoDecimalNumberFormat, "tf_billion"},
                            {1'000'000, 100, Files::TwoDecimalNumberFormat, "tf_million"},
                            {1'000, 10, Files::SingleDecimalNumberFormat, "tf_thousand"}};
  for (const Size& size : sizes) {
    if (value < size.from) continue;
    const int64_t steps = value / (size.from / size.steps);
    const double shown = static_cast<double>(steps) / static_cast<double>(size.steps);
    return Culture::Format(shown, steps % size.steps == 0 ? Files::StandardNumberFormat : size.format) +
           Texts().T(size.suffix);
  }
  return Culture::Format(value, defaultNumberFormat);
}

std::string Helpers::PrettyPrintTimeString(int64_t secondsLeft, bool verbose, bool useHours, bool useMinutes,
                                           bool useSeconds) {
  const LocalizationManager& loc = Texts();
  std::string format = verbose ? "" : "{h}:{m}:{s}";
  if (verbose && useHours) format += Unit(loc, "tf_time_hh");
  if (verbose && useMinutes) format += Unit(loc, "tf_time_mm");
  if (verbose && useSeconds) format += Unit(loc, "tf_time_ss");
  return PopulateTimeString(std::move(format), secondsLeft, loc);
}

// Leaves out units that are not needed, but keeps the zeros in "0:05" and "1:00".
std::string Helpers::PopulateTimeString(std::string format, int64_t secondsLeft,
                                        const LocalizationManager& loc) {
  const int64_t hours = secondsLeft / 3600, minutes = secondsLeft / 60 % 60, seconds = secondsLeft % 60;
  if (hours < 1) {
    Replace(format, "{h}:", "");
    Replace(format, Unit(loc, "tf_time_hh"), "");
  } else {
    Replace(format, "{h}:", std::to_string(hours) + ":");
    Replace(format, "{hh}", std::to_string(hours));
  }
  if (minutes < 1) {
    Replace(format, "{m}:", "0:");
    Replace(format, Unit(loc, "tf_time_mm"), "");
  } else {
    Replace(format, "{m}:", TwoDigits(minutes) + ":");
    Replace(format, "{mm}", std::to_string(minutes));
  }
  if (secondsLeft < 1) {
    Replace(format, "{s}", "");
    Replace(format, Unit(loc, "tf_time_ss"), "");
  } else {
    Replace(format, "{s}", TwoDigits(seconds));
    Replace(format, "{ss}", std::to_string(seconds));
  }
  return format;
}

std::string Helpers::TriumphToString(int64_t triumph) {
  return Culture::Format(TriumphToUniversePercent(triumph), "F3") + "%";
}

float Helpers::TriumphToUniversePercent(int64_t triumph) {
  const int32_t onePercent = App().GetGlobalConfig().universeToPercentValue;
  return static_cast<float>(triumph) / static_cast<float>(onePercent);
}

std::string Helpers::GetLocStringForStat(HeroStat stat) {
  switch (stat) {
    case HeroStat::Strength:
      return "tf_stats_power";
    case HeroStat::AtkMod:
      return "tf_stats_attack";
    case HeroStat::Agility:
      return "tf_stats_agility";
    case HeroStat::DRMod:
      return "tf_stats_damage_resistance";
    case HeroStat::Stamina:
      return "tf_stats_stamina";
    case HeroStat::HP:
      return "tf_stats_hitpoints";
    default:
      return std::string(Json::NameOf(stat));
  }
}

std::string Helpers::GetFullLocStringForStat(HeroStat stat) {
  switch (stat) {
    case HeroStat::Cooldown:
      return "tf_stats_cooldown_full";
    case HeroStat::HealMod:
      return "tf_stats_heal_power_full";
    case HeroStat::HitChanceMod:
      return "tf_stats_hit_chance_full";
    case HeroStat::Empower:
      return "tf_stats_empower_full";
    case HeroStat::Any:
      return "sed_any";
    default:
      break;
  }
  const std::string id = GetLocStringForStat(stat);
  return id.starts_with("tf_") ? id + "_full" : id;
}

std::string Helpers::GetDamageTypeLocByString(std::string_view damageType, const LocalizationManager& loc) {
  if (damageType == "DamageTypeA") return loc.T("tf_fusion_mystical");
  if (damageType == "DamageTypeB") return loc.T("tf_fusion_physical");
  if (damageType == "DamageTypeC") return loc.T("tf_fusion_energy");
  if (damageType == "DamageTypeD") return loc.T("tf_fusion_normal");
  return "";
}

std::string Helpers::GetDamageTypeTexture(BattleWords::DamageType damageType) {
  switch (damageType) {
    case BattleWords::DamageType::DamageTypeA:
      return "heroscreen_class_controller_icon";
    case BattleWords::DamageType::DamageTypeB:
      return "heroscreen_class_bruiser_icon";
    case BattleWords::DamageType::DamageTypeC:
      return "heroscreen_class_striker_icon";
    default:
      Log::Warning("Helpers: No defined texture for DamageType " + std::string(Json::NameOf(damageType)));
      return "";
  }
}

std::string Helpers::GetLocalizationColor(const std::string& id, const LocalizationManager& loc) {
  std::string text = loc.T(id);
  Replace(text, "[green]", "[2F8A1E]");
  Replace(text, "[red]", "[D02A20]");
  Replace(text, "[blue]", "[1B3EC1]");
  return text;
}

bool Helpers::CheckConditionalValue(float value, float testValue, ConditionalOperationType condition) {
  return CombatUtils::CheckConditionalValue(value, testValue, condition);
}

int64_t Helpers::GetEndOfDayTime(const OstrelApp&) {
  return Moment::EndOfDay();
}

int64_t Helpers::GetEndOfDayTimeLeft(const OstrelApp& app) {
  return day - app.GetNetworkManager().CurrentServerTimeUtc() % day;
}
