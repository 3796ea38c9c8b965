#pragma once

#include "game/common/App.h"
#include "game/profile/CharacterInstance.h"

class IProfile;
class Sprite;

// What the screens of heroes have in common.
namespace HeroScreens {

// Of the profile that is looked at. A hero whom it does not own stands at rank 0.
IProfile& Shown();
std::shared_ptr<CharacterInstance> HeroOf(const std::string& protoId);
std::string NameOf(const CharacterInstance& hero);
std::string SubnameOf(const CharacterInstance& hero);
std::string PowerTextOf(const CharacterInstance& hero);  // "Power 1,234"

// The sign of the hero's class on its disc (Prefabs/Pieces/ClassSign).
void ShowClass(const CharacterInstance& hero, const Ref<Sprite>& sign, const Ref<Sprite>& disc);

// By the market, as far as its offers are known. Buying leads to the offer (missions/find/ShardPacks.cpp).
bool AreShardsSold(const std::string& protoId);
void BuyShards(const std::string& protoId);

// Over the hero's page, from where closing leads back to it.
void OpenOverlay(const char* uiKey, const std::string& protoId);
void CloseOverlay(const char* uiKey);

}  // namespace HeroScreens
