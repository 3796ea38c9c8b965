#include "game/devtools/viewer/AssetViewerController.h"

#include "engine/drawing/Animator.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/viewer/AssetViewerManager.h"
#include "game/render/motion/AnimationAction.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UIGestureListener.h"

namespace {

const Json::Registered<AssetViewerController> registered;

constexpr float steepest = 80;  // degrees, for the camera and the light
constexpr Color red{0.91f, 0.35f, 0.3f, 1}, yellow{0.95f, 0.78f, 0.35f, 1}, green{0.55f, 0.75f, 0.42f, 1};
constexpr Color chosen{1, 1, 1, 1}, other{0.5f, 0.5f, 0.5f, 1};

std::string StateOf(int32_t action) {
  return std::string(Animator::Layer) + std::string(Json::NameOf(static_cast<AnimationAction>(action)));
}

bool CanPlay(const Animator& animator, int32_t action) {
  const auto state =
      animator.controller ? animator.controller->Find(Animator::Hash(StateOf(action))) : nullptr;
  return state && animator.controller->ClipAt(state->clip);
}

}  // namespace

void AssetViewerController::Describe(Type<AssetViewerController>& type) {
  type.Base<ToolScreen>();
  JSON_FIELDS(AssetViewerController, gestureListener, skyboxNameLabel, lightRigNameLabel, namespaceLabel,
              movementLabel, drawerButton, indicatorSprite, rotateModeSprite, drawerOpenTime, zoomRate,
              zoomMinimum, zoomMaximum, RotateRate);
  type.Operation("OnTapNamespace", &AssetViewerController::OnTapNamespace);
  type.Operation("OnToggleSkybox", &AssetViewerController::OnToggleSkybox);
  type.Operation("OnToggleLightRig", &AssetViewerController::OnToggleLightRig);
  type.Operation("OnToggleMovement", &AssetViewerController::OnToggleMovement);
  type.Operation("OnToggleDrawer", &AssetViewerController::OnToggleDrawer);
  type.Operation("OnSelectRotateMode0", &AssetViewerController::OnSelectRotateMode0);
  type.Operation("OnSelectRotateMode1", &AssetViewerController::OnSelectRotateMode1);
  type.Operation("OnSelectRotateMode2", &AssetViewerController::OnSelectRotateMode2);
  type.Operation("OnSelectRotateMode3", &AssetViewerController::OnSelectRotateMode3);
  type.Operation("OnReset", &AssetViewerController::OnReset);
}

Ref<AssetViewerManager> AssetViewerController::Manager() {
  if (!_manager && (_manager = World::FindFirst<AssetViewerManager>())) Begin();
  return _manager;
}

void AssetViewerController::OnEnter(int32_t direction, const std::any& param) {
  ToolScreen::OnEnter(direction, param);
  namespaceLabel->SetText(
      App().GetOptionsManager().GetStringSlow(AssetViewerManager::namespacePlayerPrefKey, "Default"));
}

void AssetViewerController::OnExit(int32_t direction) {
  _textEntryWrapper.reset();
  ToolScreen::OnExit(direction);
}

void AssetViewerController::Begin() {
  ShowNames();
  _zoom = _initialZoom = Length(_manager->Owner().Position());
  ApplyObject();
  ApplyCamera();
  ApplyLightRig();
  _initialPanelX = drawerButton->Owner().LocalPosition().x;
  ChangeRotateMode(2);
}

void AssetViewerController::OnFrame() {
  const Ref<AssetViewerManager> manager = Manager();
  if (!manager) return;
  if (_textEntryWrapper) _textEntryWrapper->Update();
  if (_textEntryWrapper && _textEntryWrapper->IsFinished()) _textEntryWrapper.reset();
  HandleGestures();
  Move();
  indicatorSprite->SetTint(!manager->ValidUrl() ? red : manager->AssetInstance() ? green : yellow);
}

// --- gestures

void AssetViewerController::HandleGestures() {
  constexpr float notch = 10;  // one step of the wheel counts as a pinch of this many pixels
  const float wheel = std::exchange(gestureListener->Wheel, 0) * notch;
  if (!gestureListener->Active && wheel == 0) return;
  // Clear the values, because a finger that rests does not send new ones.
  const Vec2 drag = std::exchange(gestureListener->Drag, Vec2(0)) * RotateRate * 0.2f;
  const float pinch = std::exchange(gestureListener->Pinch, 0) + wheel;
  if (drag != Vec2(0)) Turn(drag);
  Zoom(Length(_manager->Owner().Position()) * pinch * zoomRate * -0.01f);
}

void AssetViewerController::Turn(Vec2 drag) {
  const auto turn = [](Vec2& rotation, Vec2 by) {
    rotation = {rotation.x + by.x, std::clamp(rotation.y + by.y, -steepest, steepest)};
  };
  const Ref<Object> model = _manager->AssetInstance();
  if (_rotationMode == 0) {
    const Vec3 aside = _manager->Owner().Right();
    const Vec3 right = Normalize(Vec3(aside.x, 0, aside.z));
    if (model) model->SetPosition(model->Position() + (right * drag.x + Vec3(0, drag.y, 0)) * 0.01f * _zoom);
    ApplyObject();
  } else if (_rotationMode == 1) {
    _objectRotation -= drag.x;
    ApplyObject();
  } else if (_rotationMode == 2) {
    turn(_cameraRotation, drag);
    ApplyCamera();
  } else {
    turn(_lightRigRotation, -drag);
    ApplyLightRig();
  }
}

void AssetViewerController::Zoom(float distance) {
  if (distance == 0) return;
  _zoom = std::clamp(_zoom + distance, zoomMinimum, zoomMaximum);
  ApplyCamera();
}

void AssetViewerController::ApplyCamera() {
  Object& camera = _manager->Owner();
  camera.SetPosition(FromEuler({_cameraRotation.y, _cameraRotation.x, 0}) * Vec3(0, 0, _zoom));
  camera.LookAt(Vec3(0));
}

void AssetViewerController::ApplyObject() {
  if (const Ref<Object> model = _manager->AssetInstance())
    model->SetRotation(FromEuler({0, _objectRotation, 0}));
}

void AssetViewerController::ApplyLightRig() {
  if (const Ref<Object> rig = _manager->ActiveLightRig())
    rig->SetRotation(FromEuler({_lightRigRotation.y, _lightRigRotation.x, 0}));
}

// --- the drawer

void AssetViewerController::ShowNames() {
  const Ref<CubeTexture> sky = _manager->CurrentSkybox();
  const Ref<Object> rig = _manager->CurrentLightRig();
  skyboxNameLabel->SetText(sky ? sky->Name() : "No Skybox");
  lightRigNameLabel->SetText(rig ? rig->Name() : "No Lightrig");
}

void AssetViewerController::OnToggleSkybox() {
  if (!Manager()) return;
  _manager->ToggleSkybox();
  ShowNames();
}

void AssetViewerController::OnToggleLightRig() {
  if (!Manager()) return;
  _manager->ToggleLightRig();
  ShowNames();
}

void AssetViewerController::ChangeRotateMode(int32_t mode) {
  _rotationMode = mode;
  for (int32_t i = 0; i < std::ssize(rotateModeSprite); ++i) {
    const Color color = i == mode ? chosen : other;
    rotateModeSprite[i]->SetTint(color);
    const Ref<UIButton> button = rotateModeSprite[i]->Owner().Get<UIButton>();
    button->SetNormalColor(color);
    button->SetState(ButtonState::Normal, true);
  }
}

void AssetViewerController::OnToggleDrawer() {
  _drawerIsOpen = !_drawerIsOpen;
  Object& drawer = drawerButton->Owner();
  Vec3 place = drawer.LocalPosition();
  place.x = _drawerIsOpen ? _initialPanelX : 0;
  TweenPosition::Begin(drawer, drawerOpenTime, place);
}

void AssetViewerController::OnReset() {
  if (!Manager()) return;
  _manager->ResetAssetTransform();
  _objectRotation = 0;
  _cameraRotation = initialCameraRotation;
  _lightRigRotation = Vec2(0);
  _zoom = _initialZoom;
  ApplyCamera();
  ApplyLightRig();
}

void AssetViewerController::OnTapNamespace() {
  if (_textEntryWrapper) return;
  _textEntryWrapper = std::make_unique<TextEntryWrapper>(
      *namespaceLabel, Action<const std::string&>(this, &AssetViewerController::PublishNewNamespace), true);
}

// An empty text keeps the old name.
void AssetViewerController::PublishNewNamespace(const std::string& name) {
  if (!Manager()) return;
  if (!name.empty()) _manager->SetCurrentNamespace(name);
  namespaceLabel->SetText(_manager->CurrentNamespace());
}

// --- movements

Ref<Animator> AssetViewerController::Figure() {
  const Ref<Object> model = _manager ? _manager->AssetInstance() : nullptr;
  return model ? model->GetInTree<Animator>() : nullptr;
}

// Shows the next movement that the figure has. After the last one, the figure stands still.
void AssetViewerController::OnToggleMovement() {
  const Ref<Animator> figure = Figure();
  if (!figure) return;
  constexpr auto idle = static_cast<int32_t>(AnimationAction::Idle);
  constexpr auto last = static_cast<int32_t>(AnimationAction::HitStand);
  do {
    _movement = _movement < last ? _movement + 1 : 0;
  } while (_movement == idle || (_movement > 0 && !CanPlay(*figure, _movement)));
  figure->CrossFade(Animator::Hash(StateOf(_movement > 0 ? _movement : idle)));
}

// Starts again when the movement is over, and also for a new version of the model.
void AssetViewerController::Move() {
  const Ref<Animator> figure = Figure();
  movementLabel->SetText(!figure ? "No figure"
                         : _movement == 0
                             ? "At ease"
                             : std::string(Json::NameOf(static_cast<AnimationAction>(_movement))));
  if (!figure || _movement == 0 || figure->Fading()) return;
  const int32_t state = Animator::Hash(StateOf(_movement));
  if (figure->Current().id != state && CanPlay(*figure, _movement)) figure->CrossFade(state);
}
