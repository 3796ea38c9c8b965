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

// For objects that react to the back key. They must also be Tracked, so that destroyed ones are skipped.
class IInputReceiver {
 public:
  virtual ~IInputReceiver() = default;
  virtual int32_t InputReceiverPriority() const = 0;
  virtual void OnProcessInput(InputType input) = 0;
};

// Sends the back key to the receiver with the highest priority, through a flow chain. So it waits until the
// UI has finished its present work, and does not reach a screen for which it was not meant.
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
