#include "engine/objects/References.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/tooltips/TooltipHub.h"

namespace {

// Gives data to the tooltip beside it, which is always open, or to the initiator, as a screen would.
class TooltipSample final : public Component {
 public:
  static void Describe(Type<TooltipSample>& type) {
    type.Base<Component>();
    type.Field("title", &TooltipSample::title);
    type.Field("icon", &TooltipSample::icon);
    type.Field("iconType", &TooltipSample::iconType);
    type.Field("iconID", &TooltipSample::iconID);
    type.Field("text", &TooltipSample::text);
    type.Field("stats", &TooltipSample::stats);
    type.Field("progress", &TooltipSample::progress);
  }

  void OnFirstFrame() override {
    if (const Ref<TooltipHub> tooltip = Owner().Get<TooltipHub>()) {
      const Vec3 finger = Owner().Position();
      Owner().SetLocalPosition(Vec3(0));
      tooltip->Setup(finger, *Data(), {});
    } else {
      Owner().Get<LongTouchTooltipInitiator>()->tooltipDataDelegate = [data = Data()] { return data; };
    }
  }

 private:
  std::shared_ptr<const TooltipData> Data() const {
    const auto data = std::make_shared<TooltipData>();
    data->title = title;
    data->iconTemplate = icon;
    data->iconType = iconType;
    data->iconID = iconID;
    data->text = text;
    for (size_t i = 0; i + 1 < stats.size(); i += 2) data->stats.push_back({stats[i + 1], stats[i]});
    if (progress.size() != 2) return data;
    const int32_t has = progress[0], needs = progress[1];
    data->progressBarTextFunction = [=] { return std::to_string(has) + " / " + std::to_string(needs); };
    data->progressBarValueFunction = [=] { return static_cast<float>(has) / static_cast<float>(needs); };
    return data;
  }

  std::string title;
  Ref<Object> icon;
  std::string iconType, iconID;  // if there is no icon to copy
  std::vector<std::string> text;
  std::vector<std::string> stats;  // a value, its name, the next value ...
  std::vector<int32_t> progress;   // the value and the maximum
};

const Json::Registered<TooltipSample> registered;

}  // namespace
