#pragma once

#include "json/Type.h"

class OstrelApp;

// A tool that developers start with "./play --tool NAME". It starts inside the running game, as soon as the
// hub can be played. NAME is its class; players cannot start tools.
//
//   class CurtainTool final : public DeveloperTool {
//     void Start(OstrelApp& app) override { app.SwitchToState(std::string(CurtainState::StateKey)); }
//   };
//   const Json::Registered<CurtainTool> registered;
class DeveloperTool {
 public:
  virtual ~DeveloperTool() = default;
  virtual void Start(OstrelApp& app) = 0;

  template <class T>
  static void Describe(Json::Type<T>& type) {
    if constexpr (!std::is_same_v<T, DeveloperTool>) type.template Base<DeveloperTool>();
  }
};
