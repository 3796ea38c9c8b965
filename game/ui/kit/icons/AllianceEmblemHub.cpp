#include "game/ui/kit/icons/AllianceEmblemHub.h"

static const Json::Registered<AllianceEmblemHub> registered;

void AllianceEmblemHub::Describe(Type<AllianceEmblemHub>& type) {
  type.Base<Component>();
  type.Field("Icon", &AllianceEmblemHub::Icon);
}

void AllianceEmblemHub::Setup(const AllianceEmblemData& emblem, const Widget& container) {
  Icon->SetTextureName(emblem.GetEmblemImage(AllianceEmblemIconType::Symbol));
  Icon->SetSize(container.Width(), container.Height());
}
