#include <sstream>

#include "engine/toolkit/Widget.h"
#include "game/cellar/Fields.h"
#include "game/shell/GameStateManager.h"
#include "game/tutorial/FTUEStep.h"
#include "game/ui/framework/UILayer.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "json/DerivedTypes.h"
#include "tools/check/DataSource.h"

class CampaignPrototype;
class MapPrototype;
class ScriptedBattlePrototype;

namespace {

struct CutsceneName : std::string {
  static std::string_view What() { return "cutscene"; }
};
struct TextScrollName : std::string {
  static std::string_view What() { return "text scroll"; }
};
struct StateName : std::string {
  static std::string_view What() { return "game state"; }
};
struct TriggerName : std::string {
  static std::string_view What() { return "trigger"; }
};
struct TargetName : std::string {
  static std::string_view What() { return "place to point at"; }
};
struct Flags : std::string {};  // "A;B"

}  // namespace

template <>
struct Json::FieldOf<Flags> : PlainField<Flags> {
  static void Read(Flags& flags, const Value& value, Reading& reading) {
    FieldOf<std::string>::Read(flags, value, reading);
    std::istringstream text(flags);
    for (std::string flag; std::getline(text, flag, ';');) reading.Names("flag", flag);
  }
  static Value Write(const Flags& flags) { return std::string_view(flags); }
};

namespace {

// All fields that the kinds of steps read.
struct WrittenStep {
  FTUEAction Action = FTUEAction::Empty;
  TriggerName Trigger, FTUEEventOnComplete, FTUEEventOnClose;
  std::string SeenFlag, TempSeenFlag;
  Flags RequiredSeenFlag, NotSeenFlag;
  bool MarkAsSeen = true;
  std::vector<WrittenStep> Children;

  TextId Title, Description, OkButton;
  PivotPoint AnchorPoint = PivotPoint::TopLeft;
  UILayerEnums Layer = UILayerEnums::ConfirmationLayer;
  TargetName Highlight;
  UIHighlightArrowOrientation ArrowOrientation = UIHighlightArrowOrientation::Top;

  CutsceneName Cutscene;
  StateName State;
  Id<ScriptedBattlePrototype> ScriptedBattle;
  Json::Value AttackingCharacters;
  TextScrollName TextScroll;
  AssetId SceneName;
  AtLeast<0, float> LogoWaitTime;

  Id<CampaignPrototype> CampaignId;
  Id<MapPrototype> MapId;
  std::string NodeId, HighlightTopSectionPosition;
  bool ShowHighlightTopSection = false;

  static void Describe(Type<WrittenStep>& type) {
    JSON_FIELDS(WrittenStep, Action, Trigger, FTUEEventOnComplete, FTUEEventOnClose, SeenFlag, TempSeenFlag,
                RequiredSeenFlag, NotSeenFlag, MarkAsSeen, Children, Title, Description, OkButton,
                AnchorPoint, Layer, Highlight, ArrowOrientation, Cutscene, State, ScriptedBattle,
                AttackingCharacters, TextScroll, SceneName, LogoWaitTime, CampaignId, MapId, NodeId,
                HighlightTopSectionPosition, ShowHighlightTopSection);
  }
};

void CheckStep(ContentReading& content, const Json::Value& written) {
  const auto step = content.Read<WrittenStep>(written);
  const bool isThere = step.NodeId.empty() || content.Records("Map")[step.MapId]["Nodes"].Has(step.NodeId);
  content.Expect(isThere, "there is no node \"" + step.NodeId + "\" on that map");
}

const DataSource steps{"FTUEStep",
                       "FTUE",
                       "=>",
                       {ValidateEnum(EnumTableOf(FTUEAction()), "Action"),
                        ValidateBoolean("MarkAsSeen", Nullable),
                        ValidateDataSourceReference("Character", "AttackingCharacters=>ProtoID", Nullable),
                        {"", false, &CheckStep, ReadsAll}}};

// All values of these members in the steps.
NameList::List GivenBySteps(const Json::Value& steps, std::initializer_list<std::string_view> keys) {
  NameList::List names;
  for (const Json::Value step : steps.Elements()) {
    for (const std::string_view key : keys) names.push_back(step[key].Text());
    std::ranges::copy(GivenBySteps(step["Children"], keys), std::back_inserter(names));
  }
  return names;
}

// The game also has triggers and flags of its own. Its code has them in quotes.
NameList::List WithWordsOfTheGame(const ContentReading& content, NameList::List names) {
  std::ranges::copy(content.All("word of the game"), std::back_inserter(names));
  return names;
}

NameList::List States(const ContentReading&) {
  NameList::List names;
  for (const Json::TypeInfo* state : Json::DerivedTypes(Json::TypeInfo::Of<OstrelGameState>()))
    names.push_back(state->Name());
  return names;
}

const NameList lists[] = {
    {"game state", &States},
    {"trigger",
     [](const ContentReading& content) {
       return WithWordsOfTheGame(
           content, GivenBySteps(content.Table("FTUE"), {"FTUEEventOnComplete", "FTUEEventOnClose"}));
     }},
    {"flag",
     [](const ContentReading& content) {
       return WithWordsOfTheGame(content, GivenBySteps(content.Table("FTUE"), {"SeenFlag", "TempSeenFlag"}));
     }},
};

}  // namespace
