#include "game/devtools/LastingTool.h"

#include "game/app/AppProxy.h"

Object& LastingTool::Host() {
  return AppProxy::Instance()->Owner();
}
