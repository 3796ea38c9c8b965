#pragma once

#include "game/bot/ISmokeToolState.h"

// The choreography tool: which place and which figure it shows. Who plays a move there is not the bot's
// business, only when it is over.
class ChoreographyToolSmokeState final : public ISmokeToolState {
 public:
  explicit ChoreographyToolSmokeState(SmokeTool& smokeTool);

  Status LoadScene(Text newSceneID, Text encounterName) override;
  Status LoadCharacter(Text characterProtoID, bool legendary) override;  // alone, on either side
  Status ProfileMove(int32_t moveIndex) override;

 private:
  std::string _currentSceneID;
  bool _profiling = false;
};
