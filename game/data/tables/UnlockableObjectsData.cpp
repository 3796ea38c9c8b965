#include "game/data/tables/UnlockableObjectsData.h"

void UnlockableObjectEntry::Describe(Type<UnlockableObjectEntry>& type) {
  JSON_FIELDS(UnlockableObjectEntry, ObjectId, UnlockLevel, Name, Icon, Description, VfxName, Cost);
}

std::shared_ptr<const UnlockableObjectEntry> UnlockableObjectsData::GetUnlockInfo(
    std::string_view objectId) const {
  const auto entry = std::ranges::find(Rows(), objectId, &UnlockableObjectEntry::ObjectId);
  return entry == Rows().end() ? nullptr : Share(*entry);
}
