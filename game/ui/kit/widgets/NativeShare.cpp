#include "game/ui/kit/widgets/NativeShare.h"

#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/ui/framework/popups/SystemPopups.h"

static const Json::Registered<NativeShare> registered;

void NativeShare::ShareScreenshot() {
  if (!std::exchange(_isCapturing, true)) Start(Capture());
}

Routine NativeShare::Capture() {
  co_await EndOfFrame();
  const Image picture = Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height());
  co_await NextFrame();
  _isCapturing = false;
  const std::string path =
      Device::DataFolder() + "/Shared/Ostrel " + std::to_string(ServerTime::Now) + ".png";
  const bool isKept = WriteFile(path, picture.ToPng(false));
  // A system pop-up, because the screen in the picture may be closing.
  SystemPopups::Queue({.title = T(isKept ? "share_title" : "share_failed_title"),
                       .body = isKept ? T("share_text", {{"path", path}}) : T("share_failed_text"),
                       .okButton = T("tf_okay")});
}
