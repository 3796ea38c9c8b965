#pragma once

#include "game/ui/kit/icons/HelpersIcons.h"

class HeroPickerItemController;
class OstrelApp;

// These make the cards of heroes. Null if there is no card of that size.
namespace Helpers {

using SimpleHeroes = std::vector<CharacterInstance::SimpleCharacterInstance>;

// If the hero is not in the list, the card shows one with this rank and prestige.
Ref<Object> AddCharacterUItoComponent(const Heroes& characters, const Ref<Component>& component,
                                      const std::string& fragmentID, int32_t rank, int32_t prestigeCount,
                                      bool enforceUIPanel = true, bool basedOnYourInventory = true,
                                      ElementFragmentSize size = ElementFragmentSize::_95,
                                      bool showLevelInsteadOfPowerScore = false);
// If the hero is not in the list, the card stays empty.
Ref<Object> AddSimpleCharacterUItoComponent(const SimpleHeroes& characters, const Ref<Component>& component,
                                            const std::string& fragmentID, bool enforceUIPanel = true,
                                            ElementFragmentSize size = ElementFragmentSize::_70);
std::shared_ptr<CharacterInstance> GenerateCharacterInstance(const OstrelApp& app, const std::string& id,
                                                             const std::string& protoId, int32_t rank,
                                                             int32_t prestigeCount);
bool ShowHeroProfileBadges();  // not for another player's heroes
Ref<HeroPickerItemController> AddHeroCard(const Ref<Component>& container, ElementFragmentSize size,
                                          bool enforceUIPanel);

}  // namespace Helpers
