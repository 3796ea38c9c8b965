#include "game/missions/find/FindHeaders.h"

#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/MaterialPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/profile/Profile.h"
#include "game/store/BuyGameItemButton.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/HelpersIcons.h"

namespace {

const Json::Registered<FindShardHub> shardsRegistered;
const Json::Registered<FindMaterialHub> materialsRegistered;

constexpr const char* heroCard = "Prefabs/UI/HeroPickerFragment_172";

std::string Found(int32_t owned, int32_t needed) {
  return T("tf_found", {{"num", std::to_string(owned)}, {"de", std::to_string(needed)}});
}

}  // namespace

void FindShardHub::Describe(Type<FindShardHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(FindShardHub, heroContainer, characterName, characterSubName, found);
}

void FindShardHub::Setup(const FindFrameHubParam& param) {
  Profile& player = App().GetProfile();
  const auto hero = param.findType == FindType
                        ? player.CharacterManager().GetCharacterByProtoId(
                              App().GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(param.findId))
                        : nullptr;
  Owner().SetActive(hero != nullptr);
  if (!hero) return;
  characterName->SetText(T(hero->GetPrototype()->name));
  characterSubName->SetText(T(hero->GetPrototype()->subname));
  HeroPickerItemController::Place(heroCard, *heroContainer, *hero);
  ShowFound(param);
}

void FindShardHub::ShowFound(const FindFrameHubParam& param) {
  const InventoryManager& held = App().GetProfile().InventoryManager();
  found->SetText(Found(held.ShardInventoryData.GetItemStackCount(param.findId), param.findAmount));
}

void FindMaterialHub::Describe(Type<FindMaterialHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(FindMaterialHub, material, materialName, materialDesc, found, buyButton);
}

void FindMaterialHub::Setup(const FindFrameHubParam& param) {
  const auto design =
      param.findType == FindType ? App().GetProtoDB().GetPrototype<MaterialPrototype>(param.findId) : nullptr;
  Owner().SetActive(design != nullptr);
  if (!design) return;
  materialName->SetText(T(design->Name));
  materialDesc->SetText(T(design->Description));
  Helpers::CreateMaterialItemUIElement(App(), material, *design, 0, param.findRank,
                                       Helpers::ElementFragmentSize::_200, false);
  ShowFound(param);
}

// The player may have won some since the screen was opened. Only the rest needs to be bought.
void FindMaterialHub::ShowFound(const FindFrameHubParam& param) {
  const int32_t owned =
      App().GetProfile().InventoryManager().GearMaterials.GetItemCountForRank(param.findId, param.findRank);
  const int32_t missing = std::min(param.findMissingAmount, param.findAmount - owned);
  found->SetText(Found(owned, param.findAmount));
  buyButton->SetVisibility(param.showGameItemBuyButton && missing > 0);
  if (param.showGameItemBuyButton && missing > 0)
    App().GetStoreManagerV2().GetInlinePurchaseCost(param.findId, InlinePurchaseType::Material, missing,
                                                    param.findRank);
}
