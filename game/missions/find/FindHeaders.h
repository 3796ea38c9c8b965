#pragma once

#include "engine/objects/Component.h"
#include "json/Type.h"

class BuyGameItemButton;
class Label;
class Widget;
struct FindFrameHubParam;

// The hero whose shards the player is looking for. It is hidden during a search for a material.
class FindShardHub final : public Component {
 public:
  static constexpr std::string_view FindType = "Shard";
  static void Describe(Type<FindShardHub>& type);

  void Setup(const FindFrameHubParam& param);
  void ShowFound(const FindFrameHubParam& param);  // call this again when the player may have got more

 private:
  Ref<Widget> heroContainer;
  Ref<Label> characterName, characterSubName, found;
};

// The material that the player is looking for. It is hidden during a search for shards.
class FindMaterialHub final : public Component {
 public:
  static constexpr std::string_view FindType = "Material";
  static void Describe(Type<FindMaterialHub>& type);

  void Setup(const FindFrameHubParam& param);
  void ShowFound(const FindFrameHubParam& param);

 private:
  Ref<Widget> material;
  Ref<Label> materialName, materialDesc, found;
  Ref<BuyGameItemButton> buyButton;  // buys everything that is missing
};
