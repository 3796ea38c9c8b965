#include "game/heroes/gear/CostSlot.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/MaterialPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/heroes/FindFrameHubParam.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

static const Json::Registered<CostSlot> registered;

void CostSlot::Describe(Type<CostSlot>& type) {
  type.Base<Component>();
  JSON_FIELDS(CostSlot, Icon, MatCount, find);
  type.Operation("FindMaterial", &CostSlot::FindMaterial);
}

void CostSlot::ShowFirst(const std::vector<Ref<CostSlot>>& slots, size_t count) {
  for (size_t i = 0; i < slots.size(); ++i) SetShown(slots[i], i < count);
  if (!slots.empty()) slots.front()->Owner().GetInParents<Grid>()->Reposition();
}

void CostSlot::ShowMaterial(const HeroGearController::GearMaterial& material,
                            const std::string& characterProtoID) {
  _material = material;
  _characterProtoID = characterProtoID;
  FrameworkHelpers::ClearChildrenUnderRootObject(Icon->Owner());
  ShowCount(material.owned, material.needed);
  const auto record = App().GetProtoDB().GetPrototype<MaterialPrototype>(material.protoId);
  if (!record) return;
  const Ref<ItemRewardIconHub> icon = Helpers::CreateMaterialItemUIElement(
      App(), Icon, *record, 0, material.rank, Helpers::ElementFragmentSize::_95, false, true);
  icon->Owner().SetName(material.protoId);
  icon->onClick = {this, &CostSlot::FindMaterial};
}

void CostSlot::FindMaterial() {
  FindFrameHubParam{.findType = "Material",
                    .findId = _material.protoId,
                    .findRank = _material.rank,
                    .findAmount = _material.needed,
                    .findCharId = _characterProtoID,
                    .findMissingAmount = _material.GetMissingAmount(),
                    .showGameItemBuyButton = !_material.HasNecessaryCount()}
      .Show();
}

void CostSlot::ShowTalentPoints(const std::string& characterProtoID, int32_t owned, int32_t needed) {
  FrameworkHelpers::ClearChildrenUnderRootObject(Icon->Owner());
  if (const auto record = App().GetProtoDB().GetPrototype<CharacterPrototype>(characterProtoID))
    Helpers::CreateAscensionPointItemUIElement(App(), Icon, *record, -1, Helpers::ElementFragmentSize::_95,
                                               false);
  ShowCount(owned, needed);
  find->SetActive(false);  // there is nowhere to look for them: they come with ranks and prestige
}

void CostSlot::ShowCount(int32_t owned, int32_t needed) {
  const bool isMissing = owned < needed;
  MatCount->SetText((isMissing ? "[FF8A70]" + std::to_string(owned) + "[-]" : std::to_string(owned)) + "/" +
                    std::to_string(needed));
  find->SetActive(isMissing);
}
