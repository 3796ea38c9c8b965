#include "game/heroes/profile/HeroProfileBioHub.h"

#include "engine/toolkit/Label.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/heroes/HeroScreens.h"
#include "game/ui/kit/icons/SmartUITexture.h"

static const Json::Registered<HeroProfileBioHub> registered;

using namespace HeroScreens;

namespace {

std::string Joined(const std::vector<Lower<TextId>>& ids, const char* between) {
  std::string text;
  for (const std::string& id : ids) text += (text.empty() ? "" : between) + T(id);
  return text;
}

// A heading is hidden if there is no text below it.
void Write(const Ref<Label>& title, const char* heading, const Ref<Label>& body, const std::string& text) {
  SetShown(title, !text.empty());
  title->SetText(T(heading));
  body->SetText(text);
}

}  // namespace

void HeroProfileBioHub::Describe(Type<HeroProfileBioHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(HeroProfileBioHub, characterName, characterSubname, affiliationsTitle, affiliations,
              relationshipsTitle, relationships, powersTitle, powers, bioBody, portrait);
  type.Operation("OnClose", &HeroProfileBioHub::OnBack);
}

void HeroProfileBioHub::Show(const std::string& characterProtoId) {
  OpenOverlay(UIKey, characterProtoId);
}

void HeroProfileBioHub::OnEnter(const Json::Value& query) {
  const auto hero = HeroOf(query["characterProtoID"].Text());
  const auto& record = hero->GetPrototype();
  if (!record) return;
  characterName->SetText(NameOf(*hero));
  characterSubname->SetText(record->bioHeader.empty() ? SubnameOf(*hero) : T(record->bioHeader));
  portrait->SetTextureName(hero->GetPortrait());
  Write(affiliationsTitle, "tf_affiliations", affiliations, Joined(record->Affiliations, ", "));
  Write(relationshipsTitle, "tf_relationships", relationships, Joined(record->Relationships, "\n"));
  Write(powersTitle, "tf_powers", powers, record->powers.empty() ? "" : T(record->powers));
  if (!record->bioBody.empty()) bioBody->SetText(T(record->bioBody));
}

void HeroProfileBioHub::OnBack() {
  CloseOverlay(UIKey);
}
