#pragma once

#include "engine/objects/Object.h"

class Widget;

// A drawer for buttons that do not fit on the hub's screen. It slides open and closed.
class HUDMoreButtonControls final : public Component {
 public:
  static void Describe(Type<HUDMoreButtonControls>& type);

  Ref<Widget> drawer;                        // at its open position
  Ref<Object> drawerDestinationPlaceholder;  // its height says how far down the drawer goes

  Vec3 ClosedPos() const;
  bool IsOpen() const { return _isOpen; }
  void OnToggle();

  void OnFirstFrame() override;

 private:
  void OnToggled();

  Vec3 _openPos = Vec3(0);
  bool _isOpen = false, _toggling = false;
};
