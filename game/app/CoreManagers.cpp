// Registers the managers of the core, which cannot do so itself because it does not know the application.
#include "game/assets/BundledAtlasManager.h"
#include "game/assets/PreloadManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/RandomNumberGenerator.h"
#include "game/cellar/URLHandler.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/common/Managed.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/data/config/AnimationStatesByContextManager.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/CostManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/BondManager.h"
#include "game/profile/CurrencyRechargeManager.h"
#include "game/profile/DailyDripStaticDataManager.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"

namespace {

const Managed<URLHandler> urls({.setUp = &URLHandler::Setup, .tearDown = &URLHandler::Teardown});
const Managed<OptionsManager> options({.setUp = &OptionsManager::Setup,
                                       .update = &OptionsManager::OnUpdate,
                                       .tearDown = &OptionsManager::Teardown});
const Managed<LocalizationManager> localization({.setUp =
                                                     [](LocalizationManager& texts, OstrelApp& app) {
                                                       texts.Setup(Managers::DataOf(app),
                                                                   app.GetOptionsManager(),
                                                                   app.GetGlobalConfig().enableQALanguage);
                                                     },
                                                 .tearDown = &LocalizationManager::Teardown});
const Managed<IRandomNumberGenerator> chance({.make = [](OstrelApp&) {
  return RandomNumberGeneratorFactory::CreateRandomNumberGenerator(
      RandomNumberGeneratorType::MersenneTwister);
}});
const Managed<PreloadManager> preload;
const Managed<BundledAtlasManager> bundledAtlases;
const Managed<MusicManager> music({.setUp =
                                       [](MusicManager& manager, OstrelApp& app) {
                                         manager.Setup(app.CoroutineRunner().Owner(), app.GetAssetManager(),
                                                       Managers::DataOf(app), app.GetOptionsManager());
                                       },
                                   .loadData = &MusicManager::ReloadData,
                                   .update = &MusicManager::OnUpdate,
                                   .tearDown = &MusicManager::Teardown});
const Managed<SoundManager> sound({.setUp =
                                       [](SoundManager& manager, OstrelApp& app) {
                                         manager.Setup(app.CoroutineRunner().Owner(), app.GetAssetManager(),
                                                       Managers::DataOf(app), app.GetOptionsManager());
                                       },
                                   .loadData = &SoundManager::ReloadData,
                                   .update = &SoundManager::OnUpdate,
                                   .tearDown = &SoundManager::Teardown});
const Managed<GlobalConfigManager> globalConfig(
    {.setUp = [](GlobalConfigManager& config, OstrelApp& app) { config.Setup(app.GetURLHandler()); },
     .tearDown = &GlobalConfigManager::Teardown});
const Managed<RuntimeVarsManager> runtimeVars(
    {.setUp = [](RuntimeVarsManager& vars,
                 OstrelApp& app) { vars.Setup(app.GetNetworkManager(), app.GetEventManager()); },
     .tearDown = &RuntimeVarsManager::Teardown});
const Managed<AllianceConfigManager> allianceConfig({.loadData = &AllianceConfigManager::ReloadData});
const Managed<AnimationStatesByContextManager> animationStates(
    {.loadData = &AnimationStatesByContextManager::ReloadData});
const Managed<ChatConfigManager> chatConfig({.loadData = &ChatConfigManager::ReloadData});
const Managed<ColorManager> colors({.loadData = &ColorManager::Setup, .unloadData = &ColorManager::Teardown});
const Managed<CharacterAttributeIndex> characters({.loadData = &CharacterAttributeIndex::Setup,
                                                   .unloadData = &CharacterAttributeIndex::Teardown});
const Managed<CostManager> costs({.loadData = &CostManager::ReloadData, .isLoaded = &CostManager::IsLoaded});
const Managed<ProgressionDataManager> progression({.loadData = &ProgressionDataManager::ReloadData,
                                                   .tearDown = &ProgressionDataManager::Teardown});
const Managed<LoginRewardManager> loginRewards({.setUp =
                                                    [](LoginRewardManager& rewards, OstrelApp& app) {
                                                      rewards.Setup(app.GetProfile(), app.GetEventManager());
                                                    },
                                                .loadData = &LoginRewardManager::ReloadData,
                                                .tearDown = &LoginRewardManager::Teardown});
const Managed<EscrowManager> escrow({.setUp =
                                         [](EscrowManager& manager, OstrelApp& app) {
                                           manager.Setup(app.GetProfile(), app.GetEventManager());
                                         },
                                     .tearDown = &EscrowManager::Teardown});
const Managed<BondManager> bonds({.madeAnew = true, .make = [](OstrelApp& app) {
                                    return std::make_unique<BondManager>(
                                        DesignData{app.GetProtoDB(), app.GetProgressionDataManager(),
                                                   app.GetGlobalConfig()});
                                  }});
const Managed<DailyDripStaticDataManager> dailyDrip({.loadData = &DailyDripStaticDataManager::ReloadData,
                                                     .tearDown = &DailyDripStaticDataManager::Teardown});
const Managed<CurrencyRechargeManager> recharges({.loadData = &CurrencyRechargeManager::ReloadData,
                                                  .isLoaded = &CurrencyRechargeManager::IsLoaded,
                                                  .tearDown = &CurrencyRechargeManager::Teardown});
const Managed<CombatAITuningDataManager> combatAITuning(
    {.loadData = [](CombatAITuningDataManager& tuning, const DataLoader& data) { tuning.ReloadData(data); }});

}  // namespace

URLHandler& OstrelApp::GetURLHandler() const {
  return urls.Of(*this);
}
OptionsManager& OstrelApp::GetOptionsManager() const {
  return options.Of(*this);
}
LocalizationManager& OstrelApp::GetLocalizationManager() const {
  return localization.Of(*this);
}
IRandomNumberGenerator& OstrelApp::GetRandomNumberGenerator() const {
  return chance.Of(*this);
}
PreloadManager& OstrelApp::GetPreloadManager() const {
  return preload.Of(*this);
}
BundledAtlasManager& OstrelApp::GetBundledAtlasManager() const {
  return bundledAtlases.Of(*this);
}
MusicManager& OstrelApp::GetMusicManager() const {
  return music.Of(*this);
}
SoundManager& OstrelApp::GetSoundManager() const {
  return sound.Of(*this);
}
GlobalConfigManager& OstrelApp::GetGlobalConfig() const {
  return globalConfig.Of(*this);
}
RuntimeVarsManager& OstrelApp::GetRuntimeVarsManager() const {
  return runtimeVars.Of(*this);
}
AllianceConfigManager& OstrelApp::GetAllianceConfigManager() const {
  return allianceConfig.Of(*this);
}
AnimationStatesByContextManager& OstrelApp::GetAnimationStatesByContextManager() const {
  return animationStates.Of(*this);
}
ChatConfigManager& OstrelApp::GetChatConfigManager() const {
  return chatConfig.Of(*this);
}
ColorManager& OstrelApp::GetColorManager() const {
  return colors.Of(*this);
}
CharacterAttributeIndex& OstrelApp::GetCharacterAttributeIndex() const {
  return characters.Of(*this);
}
CostManager& OstrelApp::GetCostManager() const {
  return costs.Of(*this);
}
ProgressionDataManager& OstrelApp::GetProgressionDataManager() const {
  return progression.Of(*this);
}
CombatAITuningDataManager& OstrelApp::GetCombatAITuningDataManager() const {
  return combatAITuning.Of(*this);
}
LoginRewardManager& OstrelApp::GetLoginRewardManager() const {
  return loginRewards.Of(*this);
}
EscrowManager& OstrelApp::GetEscrowManager() const {
  return escrow.Of(*this);
}
BondManager& OstrelApp::GetBondManager() const {
  return bonds.Of(*this);
}
DailyDripStaticDataManager& OstrelApp::GetDailyDripStaticDataManager() const {
  return dailyDrip.Of(*this);
}
CurrencyRechargeManager& OstrelApp::GetCurrencyRechargeManager() const {
  return recharges.Of(*this);
}
