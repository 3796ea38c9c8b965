#include "game/battle/hud/CharacterStatusEffectHub.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

namespace {

const Json::Registered<CharacterStatusEffectHub> registered;

// The last one first.
CombatantInstance::MoveEntries ShownPassivesOf(CombatantInstance& combatant) {
  const Borrowed<CombatantList> everybody;
  const Borrowed<MoveHistoryList> nothingBefore;
  combatant.Battle().GetAllCurrentCombatants(*everybody);
  MoveExecutionInfo now;
  now.Setup(combatant, &*everybody, &combatant, &*nothingBefore, MoveExecutionType::None);

  CombatantInstance::MoveEntries passives = combatant.GetPassiveList(now);
  std::ranges::reverse(passives);
  std::erase_if(passives, [](const std::shared_ptr<MoveInstance>& passive) {
    const MoveModel& move = *passive->MoveData();
    if (move.DisplayStatusEffectIcon && move.Icon.empty())
      LoggingManager::LogError("CharacterStatusEffectHub: No icon specified for the  " + move.Name);
    return !move.DisplayStatusEffectIcon || move.Icon.empty();
  });
  return passives;
}

}  // namespace

void CharacterStatusEffectHub::Describe(Type<CharacterStatusEffectHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(CharacterStatusEffectHub, statusIcons, statusExtra, Popup, PopupTitle, PopupDescription);
}

void CharacterStatusEffectHub::OnCreated() {
  SetVisible(false, true);
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) Listen(app->GetEventManager());
}

void CharacterStatusEffectHub::Listen(EventManager& events) {
  const auto show = [this] { SetVisible(true); };
  const auto hide = [this] { SetVisible(false); };
  const auto hideAtOnce = [this] { SetVisible(false, true); };
  const auto takeTurn = [this](const BattleWords::Combatant& acting) { AttachToCombatant(*acting); };
  const auto die = [this](const ShownHealthData& death) {
    if (death.CombatantID == _combatantId) SetVisible(false);
  };
  _heard.On(events, BattleWords::CombatantBeginsTurnEventName, {this, takeTurn});
  _heard.On(events, BattleWords::ValidSelectionEvent, {this, hide});
  _heard.On(events, BattleWords::AIValidSelectionEvent, {this, hide});
  _heard.On(events, BattleWords::InvalidSelectionEvent, {this, show});
  _heard.On(events, BattleModel::CharacterDiedEvent, {this, die});
  _heard.On(events, ChoreographyNodeCameraAnimation::CinematicCameraStartedEvent, {this, hideAtOnce});
}

void CharacterStatusEffectHub::AttachToCombatant(CombatantInstance& combatant) {
  _combatantId = combatant.Id();
  const CombatantInstance::MoveEntries passives = ShownPassivesOf(combatant);
  for (size_t i = 0; i < statusIcons.size(); ++i) {
    statusIcons[i]->Owner().SetActive(i < passives.size());
    if (i < passives.size()) ShowPassive(*statusIcons[i], *passives[i]->MoveData(), combatant);
  }
  statusExtra->SetActive(passives.size() > statusIcons.size());
  SetVisible(true);
}

void CharacterStatusEffectHub::ShowPassive(SmartUITexture& slot, const MoveModel& move,
                                           const CombatantInstance& combatant) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  slot.SetTextureName(move.Icon);
  const Action<> tell(this,
                      [this, name = texts.T(move.Name),
                       text = HeroSkillTreeController::GetPanelDescription(texts, combatant, move, false)] {
                        Popup->SetActive(true);
                        PopupTitle->SetText(name);
                        PopupDescription->SetText(text);
                        Popup->GetInTree<Table>()->Reposition();
                        _toldAt = Clock::Time();
                      });
  const Action<> letGo(this, [this] {
    constexpr double tap = 0.3;  // seconds
    if (Clock::Time() - _toldAt > tap) Popup->SetActive(false);
  });
  slot.Owner().Get<HoldButtonElement>()->RegisterHoldCallback(0, tell, letGo, tell);
}

void CharacterStatusEffectHub::OnFrame() {
  const auto touches = [](const std::vector<Finger>& fingers) {
    return std::ranges::any_of(fingers, &Finger::began);
  };
  const bool isNew = Clock::Time() == _toldAt;
  if (!isNew && (touches(Input::Fingers()) || touches(Input::MouseButtons()))) Popup->SetActive(false);
}

void CharacterStatusEffectHub::SetVisible(bool visible, bool force) {
  Popup->SetActive(false);
  TweenAlpha::Begin(Owner(), force ? 0 : 0.14f, visible);
}
