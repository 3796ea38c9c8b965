#pragma once

#include "game/devtools/ToolScreen.h"
#include "game/ui/kit/keyboard/TextEntryWrapper.h"

class Animator;
class AssetViewerManager;
class Label;
class Sprite;
class UIGestureListener;
class Widget;

// The screen of the asset viewer. Gestures turn the camera, the model or the light; a drawer has the rest.
class AssetViewerController final : public ToolScreen {
 public:
  static constexpr const char* UIKey = "assetviewer";
  static constexpr Vec2 initialCameraRotation{30, 0};
  static void Describe(Type<AssetViewerController>& type);

  using ToolScreen::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

  void OnTapNamespace();
  void PublishNewNamespace(const std::string& name);
  void OnToggleSkybox();
  void OnToggleLightRig();
  void OnToggleMovement();
  void OnToggleDrawer();
  void OnSelectRotateMode0() { ChangeRotateMode(0); }  // moves the model
  void OnSelectRotateMode1() { ChangeRotateMode(1); }  // turns it
  void OnSelectRotateMode2() { ChangeRotateMode(2); }  // moves the camera around it
  void OnSelectRotateMode3() { ChangeRotateMode(3); }  // turns the light
  void ChangeRotateMode(int32_t mode);
  void OnReset();

 private:
  Ref<AssetViewerManager> Manager();
  void Begin();
  void HandleGestures();
  void Turn(Vec2 drag);
  void Zoom(float distance);
  void ApplyCamera();
  void ApplyObject();
  void ApplyLightRig();
  void ShowNames();
  Ref<Animator> Figure();
  void Move();

  // --- the layout's
  Ref<UIGestureListener> gestureListener;
  Ref<Label> skyboxNameLabel, lightRigNameLabel, namespaceLabel, movementLabel;
  Ref<Widget> drawerButton;
  Ref<Sprite> indicatorSprite;
  std::vector<Ref<Sprite>> rotateModeSprite;
  float drawerOpenTime = 1;
  float zoomRate = 1, zoomMinimum = 1, zoomMaximum = 50;
  float RotateRate = 1;

  Ref<AssetViewerManager> _manager;
  float _zoom = 0, _initialZoom = 0, _initialPanelX = 0;
  bool _drawerIsOpen = true;
  int32_t _rotationMode = 0;
  Vec2 _cameraRotation = initialCameraRotation;  // yaw and pitch, in degrees
  float _objectRotation = 0;
  Vec2 _lightRigRotation = Vec2(0);
  std::unique_ptr<TextEntryWrapper> _textEntryWrapper;
  int32_t _movement = 0;  // an AnimationAction that is repeated
};
