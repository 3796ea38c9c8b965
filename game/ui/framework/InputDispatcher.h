#pragma once

#include "game/cellar/SingleUseCallback.h"

class UIManager;
enum class ChainPriority : int32_t;

enum class InputType : int32_t { BackKey = 0 };
enum class InputProcessorPriority : int32_t {
  CoreUISystem = 0,
  FTUE = 50,
  Cutscenes = 100,
  GlobalPopups = 200
};

// Whoever wants the back key. Receivers are Tracked: one that is gone is forgotten.
class IInputReceiver {
 public:
  virtual ~IInputReceiver() = default;
  virtual int32_t InputReceiverPriority() const = 0;
  virtual void OnProcessInput(InputType input) = 0;
};

// Offers the back key to the receiver of the highest priority, through a flow chain: so it waits for what the
// UI is doing, and never acts on a screen that it was not meant for.
class InputDispatcher : public Tracked {
 public:
  explicit InputDispatcher(UIManager& uiManager);

  void RegisterReceiver(IInputReceiver* receiver);
  void UnregisterReceiver(IInputReceiver* receiver);
  Ref<IInputReceiver> Head() const;

  void PushBlock() { _blocks.Inc(); }
  void PopBlock() { _blocks.Dec(); }
  void ClearAllBlocks() { _blocks.Clear(); }
  bool IsBlocked() const { return _blocks.IsReferenced(); }

  void OnUpdate();
  void ChainInput(InputType input, Action<> dispatch, ChainPriority chainPriority);
  void Teardown();

 private:
  void OnDispatchBackKey();

  Ref<UIManager> _uiManager;
  std::vector<Ref<IInputReceiver>> _receivers;  // the highest priority first, the earliest first among equals
  bool _backKeyPending = false;                 // its chain has not ended yet
  ReferenceCounterAction _blocks;
};
