#include "game/combat/view/EncounterTreatmentManager.h"

#include "game/cellar/LocalizationManager.h"
#include "game/combat/view/arena/ArenaIntroUIController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"

void EncounterTreatmentManager::SetupWithoutCutscenes(Design battleProto) {
  _design = std::move(battleProto);
  _playsCutscenes = false;
}

void EncounterTreatmentManager::SetupBeforeBattle(Profile& profile, Design battleProto) {
  SetupWithoutCutscenes(std::move(battleProto));
  _playsCutscenes = _design && profile.MapStateManager().GetNumBattlesCompleted(_design->ProtoID) == 0;
}

bool EncounterTreatmentManager::HasWave(int32_t encounterNumber) const {
  return _design && encounterNumber >= 0 && encounterNumber < std::ssize(_design->Encounters);
}

std::string EncounterTreatmentManager::BossName(int32_t encounterNumber) const {
  return HasWave(encounterNumber) ? std::string(_design->Encounters[encounterNumber].BossAnnouncement) : "";
}

Action<> EncounterTreatmentManager::getBossAnnouncement(int32_t encounterNumber) const {
  return [name = BossName(encounterNumber)] {
    const LocalizationManager& texts = App().GetLocalizationManager();
    ArenaIntroUIController::Announce({texts.T(BossAnnounceTitleString), texts.T(name)});
  };
}

std::string EncounterTreatmentManager::getIntroCamera(int32_t encounterNumber) const {
  return HasWave(encounterNumber) ? std::string(_design->Encounters[encounterNumber].IntroCameraPrefab) : "";
}

std::string EncounterTreatmentManager::CutsceneFor(int32_t encounterNumber, bool battleComplete,
                                                   bool victory) const {
  if (!_playsCutscenes) return "";
  if (battleComplete) return victory ? std::string(_design->EndCutscene) : "";
  return HasWave(encounterNumber) ? std::string(_design->Encounters[encounterNumber].Cutscene) : "";
}

std::string EncounterTreatmentManager::ReturnToMapCutscene() const {
  return _playsCutscenes ? std::string(_design->ReturnToMapCutscene) : "";
}
