#include "game/inbox/letters/InboxDetailItems.h"

#include "engine/drawing/Texture.h"
#include "engine/objects/References.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/profile/InboxMessage.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "json/Converter.h"

namespace {

const Json::Registered<InboxDetailText> registeredText;
const Json::Registered<InboxDetailImage> registeredImage;
const Json::Registered<InboxDetailRewards> registeredRewards;
const Json::Registered<InboxDetailSpacer> registeredSpacer;

}  // namespace

// --- text

void InboxDetailText::Describe(Type<InboxDetailText>& type) {
  type.Base<InboxDetailItem>();
  JSON_FIELDS(InboxDetailText, text);
}

bool InboxDetailText::Setup(const Format& format, const Message& data) {
  text->SetText(data->GetTextField(App().GetLocalizationManager(), format.Field));
  return !text->Text().empty();
}

// --- a picture

void InboxDetailImage::Describe(Type<InboxDetailImage>& type) {
  type.Base<InboxDetailItem>();
  JSON_FIELDS(InboxDetailImage, image, maxImageWidth);
}

bool InboxDetailImage::Setup(const Format& format, const Message& data) {
  _requestedAspect = format.Args["aspect"].AsFloat();
  const std::string name = data->GetTextField(App().GetLocalizationManager(), format.Field);
  if (name.empty()) return false;
  image->onTextureLoaded = {this, &InboxDetailImage::OnImageLoaded};
  image->SetTextureName(name);
  return true;
}

void InboxDetailImage::OnImageLoaded(Widget& widget) {
  const Ref<Texture> texture = widget.MainTexture();
  if (!texture) return;
  const int32_t width = std::min(maxImageWidth, texture->Width());
  const float aspect = _requestedAspect > 0
                           ? _requestedAspect
                           : static_cast<float>(texture->Height()) / static_cast<float>(texture->Width());
  widget.SetSize(width, Helpers::RoundToInt(static_cast<float>(width) * aspect));
  onResized();
}

// --- rewards

void InboxDetailRewards::Describe(Type<InboxDetailRewards>& type) {
  type.Base<InboxDetailItem>();
  JSON_FIELDS(InboxDetailRewards, rewardsGrid, rewardsScrollView, rewardsHeader);
}

bool InboxDetailRewards::Setup(const Format& format, const Message& data) {
  _data = data;
  const std::vector<Reward> rewards = data->GetRewardsList(format.Field);
  if (rewards.empty()) return false;
  for (const Reward& reward : rewards) {
    if (!Reward::IsValidRewardType(reward.Type)) continue;
    Helpers::CreateItemUIElementForReward(App(), reward, rewardsGrid, rewardsGrid,
                                          Helpers::ElementFragmentSize::_95, false, true);
  }
  rewardsGrid->Reposition();
  const bool centered =
      format.Args["centerIfNoOverflow"].AsBoolean() && !rewardsScrollView->ShouldMoveHorizontally();
  rewardsScrollView->contentPivot = centered ? PivotPoint::Center : PivotPoint::Left;
  rewardsScrollView->ShowStart();

  InitializeHeaderData(format.Args);
  SetHeaderText();
  return true;
}

void InboxDetailRewards::InitializeHeaderData(const Json::Value& args) {
  const Convert asField = [this](const std::string& field) {
    return _data->GetTextField(App().GetLocalizationManager(), field);
  };
  const Convert asTextId = [](const std::string& id) { return T(id); };
  for (const Json::Value& header : args["headerOrder"].Elements()) {
    const std::string kind = header["type"].Text();
    if (kind == "legacy") break;
    if (kind != "field" && kind != "locKey") continue;
    if (TrySetupHeaderStrings(header["unclaimed"].Text(), header["claimed"].Text(),
                              kind == "field" ? asField : asTextId))
      return;
  }
  TrySetupHeaderStrings("tf_rewards_header_unclaimed", "tf_rewards_header_claimed", asTextId);
}

bool InboxDetailRewards::TrySetupHeaderStrings(const std::string& unclaimed, const std::string& claimed,
                                               const Convert& convert) {
  const std::string before = unclaimed.empty() ? "" : convert(unclaimed);
  if (before.empty()) return false;
  const std::string after = claimed.empty() ? "" : convert(claimed);
  _unclaimedHeader = before;
  _claimedHeader = after.empty() ? before : after;
  return true;
}

void InboxDetailRewards::SetHeaderText() {
  _previouslyClaimed = _data->WasClaimed;
  rewardsHeader->SetText(_data->WasClaimed ? _claimedHeader : _unclaimedHeader);
}

void InboxDetailRewards::OnUpdate() {
  if (_data->WasClaimed != _previouslyClaimed) SetHeaderText();
}

// --- an empty space

void InboxDetailSpacer::Describe(Type<InboxDetailSpacer>& type) {
  type.Base<InboxDetailItem>();
  JSON_FIELDS(InboxDetailSpacer, widget);
}

bool InboxDetailSpacer::Setup(const Format& format, const Message&) {
  widget->SetHeight(std::max(0, Json::Converter::AsInt(format.Args["size"], 12)));
  return true;
}
