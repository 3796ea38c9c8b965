// The badges on the maps.
#include "game/campaign/CampaignManager.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/badges/BadgeInput.h"

namespace {

// Always counts 0. Its range is chosen so that the badge is shown all the same.
class CampaignsBadgeInput final : public BadgeInput {
 public:
  int32_t Value() const override { return ClampValue(0); }
};

// 1 if the hard map of this chapter is open, and the player has not visited the one that the button leads to.
// Setting up the badge for a hard map counts as a visit.
class CampaignHardModeBadgeInput final : public BadgeInput {
 public:
  void Setup(const BadgeContext& context, Action<int32_t> onValueChanged) override {
    BadgeInput::Setup(context, std::move(onValueChanged));
    SetValue(0);
    const auto frame = std::dynamic_pointer_cast<const CampaignHardModeBadgeContext>(context);
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app || !frame || !frame->campaignProto || frame->campaignProto->Type != CampaignType::Normal) return;
    const CampaignPrototype& campaign = *frame->campaignProto;
    const CampaignMap* chapter = campaign.GetCampaignMapForMapID(frame->mapID);
    if (!chapter || chapter->HardMapID().empty()) return;

    ProfileData& player = app->GetProfile().ProfileData();
    const auto visited = [](const CampaignMap& map) { return "SeenMap " + map.HardMapID(); };
    if (frame->mapID == chapter->HardMapID()) {
      player.TryMarkAsSeen(visited(*chapter));
      return;
    }
    const CampaignManager& campaigns = app->GetCampaignManager();
    const auto index = static_cast<int32_t>(chapter - campaign.Maps.data());
    const int32_t next = campaigns.GetNextCampaignMapIndex(campaign, CampaignMap::HardMode);
    SetValue(campaigns.IsCampaignMapUnlocked(campaign, index, false) &&
             !player.HasSeen(visited(campaign.Maps.at(std::min(index, next)))));
  }
};

const Json::Registered<CampaignsBadgeInput> campaigns;
const Json::Registered<CampaignHardModeBadgeInput> campaignHardMode;

}  // namespace
