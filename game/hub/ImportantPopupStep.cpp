#include "game/common/App.h"
#include "game/hub/SkyholmState.h"
#include "game/tutorial/FTUEStep.h"
#include "game/ui/framework/popups/HelpersPopups.h"

namespace {

class ImportantPopupFTUEStep final : public FTUEStep {
  void OnLoad(const Json::Value& json) override {
    _title = json["Title"].Text();
    _description = json["Description"].Text();
    _okButton = json["OkButton"].Text();
  }
  void OnPerformStep(OstrelApp& app, const std::any&) override {
    const Action<> closed(this, [this, &app] { MarkAsSeen(app); });
    // Whatever else the hub shows waits behind it.
    Helpers::QueueImportantPopup(T(_title), T(_description), T(_okButton), closed, true,
                                 SkyholmState::PopupSequence);
    OnFinished();
  }
  bool AsksPlayer() const override { return true; }

  std::string _title, _description, _okButton;
};

const FTUEStep::Kind<ImportantPopupFTUEStep> kind(FTUEAction::ImportantPopup);

}  // namespace
