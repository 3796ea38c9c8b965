#pragma once

#include "game/ui/framework/ScreenOf.h"

class Label;
class SmartUITexture;

// Tells who a hero is. It opens over the hero's page, or over a place where the hero can be found.
class HeroProfileBioHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "hero.profileV2.bio";
  static void Describe(Type<HeroProfileBioHub>& type);

  static void Show(const std::string& characterProtoId);

  void OnEnter(const Json::Value& query) override;
  void OnBack() override;

 private:
  Ref<Label> characterName, characterSubname, affiliationsTitle, affiliations, relationshipsTitle,
      relationships, powersTitle, powers, bioBody;
  Ref<SmartUITexture> portrait;
};
