#include "game/devtools/LastingTool.h"

#include "game/common/OstrelApp.h"

Object& LastingTool::Host() {
  return *OstrelApp::Host();
}
