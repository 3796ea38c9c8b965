#pragma once

#include "game/common/App.h"
#include "game/profile/CharacterInstance.h"

class IProfile;
class Sprite;

// What the screens about heroes have in common.
namespace HeroScreens {

// The profile that is shown, and heroes in it. A hero whom that player does not own has rank 0.
IProfile& Shown();
std::shared_ptr<CharacterInstance> HeroOf(const std::string& protoId);
std::string NameOf(const CharacterInstance& hero);
std::string SubnameOf(const CharacterInstance& hero);
std::string PowerTextOf(const CharacterInstance& hero);  // "Power 1,234"

// Shows the sign of the hero's class on its disc (Prefabs/Pieces/ClassSign).
void ShowClass(const CharacterInstance& hero, const Ref<Sprite>& sign, const Ref<Sprite>& disc);

// According to the store's offers, if they are loaded. Buying opens the offer (missions/find/ShardPacks.cpp).
bool AreShardsSold(const std::string& protoId);
void BuyShards(const std::string& protoId);

// Opens a screen over the hero's page. Closing it leads back to the page.
void OpenOverlay(const char* uiKey, const std::string& protoId);
void CloseOverlay(const char* uiKey);

}  // namespace HeroScreens
