#include "game/ui/framework/tendrils/Tendril.h"

#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilCollection.h"

void Tendril::Setup(const std::string& tendrilId, Ref<TendrilCollection> collection, UIManager& uiManager,
                    UIElementsManager& elementsManager) {
  _id = tendrilId;
  _collection = std::move(collection);
  _uiManager = &uiManager;
  _elementsManager = &elementsManager;
  _isActive = true;
}

void Tendril::Teardown() {
  _isActive = false;
  _uiManager = nullptr;
  _elementsManager = nullptr;
}
