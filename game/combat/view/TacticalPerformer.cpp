#include "game/combat/view/TacticalPerformer.h"

#include "engine/base/Random.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Layout.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/HeroPerformersUC.h"
#include "game/combat/view/choreography/CameraNodes.h"
#include "game/render/MaterialOverrideLink.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/shadows/FigureShadow.h"

namespace {

const Json::Registered<TacticalPerformer> registered;

int32_t PositionOf(int32_t node, int32_t factionID) {
  constexpr int32_t teamSize = 4;
  if (factionID == BattleWords::AttackerFactionID) return node + 1;
  return factionID == BattleWords::DefenderFactionID ? node + 1 - teamSize : node;
}

}  // namespace

TacticalPerformer::PerformerConfig::PerformerConfig(std::string combatantID, int32_t node, int32_t factionID,
                                                    Vec3 originPoint, Vec3 originFacing,
                                                    std::shared_ptr<const CharacterViewEntry> viewEntry,
                                                    int32_t shadowSetting)
    : CombatantID(std::move(combatantID)),
      PositionIndex(PositionOf(node, factionID)),
      FactionID(factionID),
      OriginPoint(originPoint),
      OriginFacing(originFacing),
      ViewEntry(std::move(viewEntry)),
      ShadowSetting(shadowSetting) {}

Ref<TacticalPerformer> PerformerFactory::CreateTacticalPerformer(const std::string& name) {
  const Ref<Object> made = Layout::Show(Files::baseTacticalPerformerPrefab);
  made->SetName(name + "_" + made->Name());
  return made->Get<TacticalPerformer>();
}

// --- setup and teardown

void TacticalPerformer::Setup(PerformerConfig config, HeroPerformersUC& services) {
  _performerConfig = std::move(config);
  _performersController = &services;
  ResetOrigin();
  RequestMoveToOrigin();
  _animController = Owner().Get<CharacterAnimationController>();
  TakeBattleSpeed();

  SetupCharacterModel();
  _state = PerformerState::Normal;
  TakeFirstPose();

  Listen(services.Events());
}

void TacticalPerformer::SetupCharacterModel() {
  _character = _performersController->ClaimCharacterModelByCombatantID(Config().CombatantID);
  if (!_character) return LoggingManager::LogWarning(Config().CombatantID + " fights without a model");

  const float scale = std::max(1.0f, Config().ViewEntry ? Config().ViewEntry->ModelScale : 1.0f);
  _character->SetParent(&Owner());
  _character->SetLocalPlace(Vec3(0), Quat(1, 0, 0, 0), Vec3(scale));
  Owner().SetLayerOfTree(Owner().Layer());
  TakeOverNodes();
  if (!IsAttacker()) {
    Start(SetupVFX());
    Owner().SendDown("SetRingEnabled", false);
  }
  _animController->Load();
  SetVisibility(true);
  FigureShadow::Add(Owner(), Config().ShadowSetting);
}

// The effects of an opponent's look begin once both the look and the figure are ready.
Routine TacticalPerformer::SetupVFX() {
  const Ref<MaterialOverrideLink> link = _character->GetInTree<MaterialOverrideLink>();
  do {
    co_await NextFrame();
  } while (link && !(link->IsSetup() && _isVisible));
  if (link) link->SetupVFX();
}

void TacticalPerformer::TakeOverNodes() {
  for (const std::string_view name : {HealthBarNode, TextNode}) {
    const Ref<Object> own = Owner().FindChild(name), ofModel = _character->FindChild(name);
    if (own && ofModel) own->SetPosition(ofModel->Position());
  }
}

// Idle figures must not move in unison. Those who fell in an earlier battle are still lying there.
void TacticalPerformer::TakeFirstPose() {
  if (_performersController->GetCombatantInstanceForCombatantID(Config().CombatantID)->HasHealthLeft())
    return _animController->ForceActionWithNormalizedTime(AnimationAction::Idle, Random::Value());
  SetDead(true);
  _animController->ForceActionWithNormalizedTime(AnimationAction::Death, 1);
}

void TacticalPerformer::Teardown() {
  _heard.End();
  if (const Ref<Object> model = std::exchange(_character, nullptr)) {
    model->SetParent(nullptr);
    HeroPerformersUC::ReleaseCharacterModel(*model);
  }
  _performersController = nullptr;
}

bool TacticalPerformer::IsAttacker() const {
  return Config().FactionID == BattleWords::AttackerFactionID;
}

Ref<Object> TacticalPerformer::Bone(std::string_view name) const {
  return _animController ? _animController->GetBoneTransform(name) : &Owner();
}

// --- events

void TacticalPerformer::Listen(EventManager& events) {
  using Cinematic = ChoreographyNodeCameraAnimation;
  const auto showCast = [this](const Cinematic::CinematicCameraStartEventData& cast) {
    const std::string& id = Config().CombatantID;
    AttemptVisibilityChange(cast.sourcePerformerID == id || std::ranges::count(cast.targetPerformerIDs, id));
  };
  const auto showAll = [this] { AttemptVisibilityChange(true); };
  _heard.On(events, BattleModel::CombatAnimationSpeedChangeEventName,
            {this, &TacticalPerformer::TakeBattleSpeed});
  _heard.On(events, BattleModel::CombatAnimationSpeedApplyModifierEventName,
            {this, &TacticalPerformer::TakeBattleSpeed});
  _heard.On(events, Cinematic::CinematicCameraStartedEvent, {this, showCast});
  _heard.On(events, Cinematic::CinematicCameraEndedEvent, {this, showAll});

  const auto awaitLastMove = [this](const std::pair<std::string, bool>& lastMove) {
    if (lastMove.first == Config().CombatantID) _usingPredeath = lastMove.second;
  };
  const auto fallAtCheck = [this](const std::vector<std::string>& checked) {
    if (!std::ranges::count(checked, Config().CombatantID)) return;
    _usingPredeath = false;
    SetDead(true);
  };
  const auto fall = [this](const ShownHealthData& died) {
    if (died.CombatantID == Config().CombatantID && !_usingPredeath) SetDead(true);
  };
  const auto rise = [this](const ShownHealthData& revived) {
    if (revived.CombatantID == Config().CombatantID) SetDead(false);
  };
  _heard.On(events, CombatantInstance::UsingPreDeathEvent, {this, awaitLastMove});
  _heard.On(events, CombatantInstance::CharacterDeathCheckEvent, {this, fallAtCheck});
  _heard.On(events, BattleModel::CharacterDiedEvent, {this, fall});
  _heard.On(events, BattleModel::CharacterRevivedEvent, {this, rise});
}

void TacticalPerformer::SetDead(bool dead) {
  _state = dead ? PerformerState::Dead : PerformerState::Normal;
  _animController->SetDead(dead);
}

// --- for choreographies

void TacticalPerformer::AttemptVisibilityChange(bool visible) {
  SetVisibility(visible && IsLoaded() && (!IsDead() || IsAttacker()));
}

void TacticalPerformer::SetVisibility(bool visible) {
  _isVisible = visible;
  if (_character) {
    for (const Ref<Renderer>& renderer : _character->GetAllInTree<Renderer>(true))
      renderer->SetEnabled(visible);
  }
  Owner().Send("SetShadowVisible", visible);
}

void TacticalPerformer::TakeBattleSpeed() {
  if (_performersController)
    _animController->SetAnimationSpeed(_performersController->GetCalculatedAnimationSpeed());
}

void TacticalPerformer::RequestAnimationState(AnimationAction action, float crossFadeDuration) {
  TakeBattleSpeed();
  _animController->TriggerAction({action, crossFadeDuration});
}

void TacticalPerformer::RequestMoveTo(Vec3 position, Vec3 facing) {
  _nextOriginPoint = position;
  _nextOriginFacing = facing;
}

void TacticalPerformer::ResetOrigin() {
  CurrentOriginPoint = _nextOriginPoint = Config().OriginPoint;
  CurrentOriginFacing = _nextOriginFacing = Config().OriginFacing;
}

void TacticalPerformer::PutAt(Vec3 position, Vec3 facing) {
  Owner().SetPosition(position);
  if (!Near(facing, Vec3(0))) Owner().SetRotation(LookRotation(facing));
}
