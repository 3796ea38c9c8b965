#pragma once

#include "game/ui/kit/icons/HelpersIcons.h"

class HeroPickerItemController;
class OstrelApp;

// Cards of heroes. Null for a size that has no card.
namespace Helpers {

using SimpleHeroes = std::vector<CharacterInstance::SimpleCharacterInstance>;

// A hero who is not in the list is made up, of that rank and prestige.
Ref<Object> AddCharacterUItoComponent(const Heroes& characters, const Ref<Component>& component,
                                      const std::string& fragmentID, int32_t rank, int32_t prestigeCount,
                                      bool enforceUIPanel = true, bool basedOnYourInventory = true,
                                      ElementFragmentSize size = ElementFragmentSize::_95,
                                      bool showLevelInsteadOfPowerScore = false);
// For a hero who is not in the list the card stays empty.
Ref<Object> AddSimpleCharacterUItoComponent(const SimpleHeroes& characters, const Ref<Component>& component,
                                            const std::string& fragmentID, bool enforceUIPanel = true,
                                            ElementFragmentSize size = ElementFragmentSize::_70);
std::shared_ptr<CharacterInstance> GenerateCharacterInstance(const OstrelApp& app, const std::string& id,
                                                             const std::string& protoId, int32_t rank,
                                                             int32_t prestigeCount);
bool ShowHeroProfileBadges();  // not on the heroes of another player
Ref<HeroPickerItemController> AddHeroCard(const Ref<Component>& container, ElementFragmentSize size,
                                          bool enforceUIPanel);

}  // namespace Helpers
