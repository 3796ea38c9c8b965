#pragma once

#include "engine/objects/Component.h"
#include "json/Type.h"

class BuyGameItemButton;
class Label;
class Widget;
struct FindFrameHubParam;

// The hero whose shards are sought. Each of the two hides itself when it is not about its own kind.
class FindShardHub final : public Component {
 public:
  static constexpr std::string_view FindType = "Shard";
  static void Describe(Type<FindShardHub>& type);

  void Setup(const FindFrameHubParam& param);
  void ShowFound(const FindFrameHubParam& param);  // again, after something has brought more

 private:
  Ref<Widget> heroContainer;
  Ref<Label> characterName, characterSubName, found;
};

// The material that is sought.
class FindMaterialHub final : public Component {
 public:
  static constexpr std::string_view FindType = "Material";
  static void Describe(Type<FindMaterialHub>& type);

  void Setup(const FindFrameHubParam& param);
  void ShowFound(const FindFrameHubParam& param);

 private:
  Ref<Widget> material;
  Ref<Label> materialName, materialDesc, found;
  Ref<BuyGameItemButton> buyButton;  // for all that is missing
};
