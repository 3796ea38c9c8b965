#include "game/missions/FindDataManager.h"

#include "game/app/Managed.h"

static const Managed<FindDataManager> managed({.madeAnew = true});

FindDataManager& OstrelApp::GetFindDataManager() const {
  return managed.Of(*this);
}
