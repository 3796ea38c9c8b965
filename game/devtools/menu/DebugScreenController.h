#pragma once

#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/framework/UIElement.h"
#include "json/Value.h"

class Choices;
class ISmokeStrategy;
class Label;
class OstrelApp;
class TabRow;
class TextInput;
class Toggle;

// The developers' menu, on top of everything else: gifts for the player, switches for battles and screens,
// cutscenes, tools and information about this run. The gifts come from a server that was started with
// --debug.
class DebugScreenController final : public UIElement, public IInputReceiver {
 public:
  static constexpr const char* UIKey = "debugMenu";

  // --- what the server's DebugController can do
  static constexpr const char* ServerUnlockCharacters = "UnlockCharacters";
  static constexpr const char* ServerGiveCharacterShards = "GiveCharacterShards";
  static constexpr const char* ServerGiveCurrency = "GiveCurrency";
  static constexpr const char* ServerGiveSpecificCurrency = "GiveSpecificCurrency";
  static constexpr const char* ServerLockOutposts = "LockOutposts";
  static constexpr const char* ServerGiveMaterials = "GiveMaterials";
  static constexpr const char* ServerGiveXPItems = "GiveXPItems";
  static constexpr const char* ServerUnlockOutposts = "UnlockOutposts";
  static constexpr const char* ServerClearSeenFlags = "ClearSeenFlags";
  static constexpr const char* ServerMaxCharacters = "MaxCharacters";
  static constexpr const char* ServerMaxCharactersLevel = "MaxCharactersLevel";
  static constexpr const char* ServerMaxLevelCap = "MaxPlayerLevelCap";
  static constexpr const char* ServerMaxCharactersRank = "MaxCharactersRank";
  static constexpr const char* ServerMaxCharactersGear = "MaxCharactersGear";
  static constexpr const char* ServerAllBattlesComplete = "AllBattlesComplete";
  static constexpr const char* ServerDebugPushNotif = "TestPushNotif";
  static constexpr const char* ServerGetServerSideFTUEFlags = "GetServerSideFTUEFlags";
  static constexpr const char* ServerLevelUpSkills = "LevelUpSkills";

  static constexpr const char* AssetLoadingDebugToggle = "AssetLoadingDebug";  // stored on the device

  static void Describe(Type<DebugScreenController>& type);

  static void Show();  // only once at a time
  static bool IsOpen();
  void OnCloseClick();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnFrame() override;
  int32_t InputReceiverPriority() const override { return aboveEverything; }
  void OnProcessInput(InputType) override { OnCloseClick(); }

  // Throws after five seconds, to test the reports of crashes.
  static Routine ThrowExceptionCR();

 private:
  static constexpr int32_t aboveEverything = 1000;
  using OnReply = Action<const Json::Value&>;

  static void DescribeCheats(Type<DebugScreenController>& type);
  static void DescribeBattle(Type<DebugScreenController>& type);
  static void DescribeStory(Type<DebugScreenController>& type);
  static void DescribeTools(Type<DebugScreenController>& type);
  static void DescribeDisplays(Type<DebugScreenController>& type);
  static OstrelApp& App();

  void ShowSwitches();  // sets them to the current state
  void ShowTab(int32_t index);
  void ShowFacts();
  void Say(const std::string& text);  // the result of the last button

  // --- the account, and gifts (DebugCheats.cpp)
  void Ask(const std::string& action, const Json::Value& body = Json::Value::Object(), OnReply answered = {});
  void Give(const char* currency);
  void OnGiveCurrency() { Ask(ServerGiveCurrency); }
  void OnGiveEssence();
  void OnGiveTempus();
  void OnGivePveEnergy();
  void OnGivePvpStamina();
  void OnGivePvpEssence();
  void OnGiveAscensionPoints();
  void OnGiveTachyra();
  void OnGiveMaterials() { Ask(ServerGiveMaterials); }
  void OnGiveXPItems() { Ask(ServerGiveXPItems); }
  void OnGiveCharacterShards();
  void OnGiveMaxCharacterShards();
  void UnlockCharacters(const Json::Value& characters);
  void OnUnlockCharacters();
  void OnMaxCharacters() { Ask(ServerMaxCharacters); }
  void OnMaxCharactersLevel() { Ask(ServerMaxCharactersLevel); }
  void OnMaxCharactersRank() { Ask(ServerMaxCharactersRank); }
  void OnMaxCharactersGear() { Ask(ServerMaxCharactersGear); }
  void OnLevelUpSkills() { Ask(ServerLevelUpSkills); }
  void OnMaxLevelCap() { Ask(ServerMaxLevelCap); }
  void LockUserOutposts() { Ask(ServerLockOutposts); }
  void UnlockUserOutposts() { Ask(ServerUnlockOutposts); }
  void OnAllBattlesComplete() { Ask(ServerAllBattlesComplete); }
  void OnResetUserClick();
  void OnUUIDChangeSubmit();
  void OnDebugPushNotif();
  void OnSendTestMessageClicked();

  // --- battles (DebugBattle.cpp)
  void ShowBattleSwitches();
  bool IsFighting();  // if not, tells the developer so
  void KillWave();
  void OnNukeCombatants();
  void ToggleDamageUI();
  void ToggleBattleUI();
  void ToggleSpeedBar();
  void ToggleTurnPointer();
  void OnControllerSwitch();
  void OnReplayIntroCam();
  void OnEnterFreeRoamCamera();
  void OnTooglePlayerView();
  void OnHeadlessMode();

  // --- the tutorial and the cutscenes (DebugStory.cpp)
  void FillCutscenes();
  void OnTestCutscenes(const std::string& scene);
  void OnCutsceneSort();
  void OnSkipFTUE();
  void OnForceSeenAllFlagsChanged();
  void OnClearSeenFlagsClicked();
  void OnShowSeenFlags();

  // --- tools, and ways to cause trouble (DebugTools.cpp)
  void FillTools();
  void OpenTool(const std::string& name);
  void OnStartSmokeProfile(const std::string& program);
  static void ProfileWithStrategy(ISmokeStrategy& strategy);
  void OnKillTopmostPopup();
  void OnNativeRate();
  void OnSendEvent();
  void OnRestart();
  void ThrowException();

  // --- what can be shown about the game (DebugDisplays.cpp)
  void ShowDisplaySwitches();
  void OnToggleMatchmakingDebug();
  void OnToggleAssetLoadingDebug();
  void OnDebugLocLabels();
  void OnToggleStatistics();
  void OnToggleInfoOverlay();
  void OnToggleBatteryLogTool();
  void OnProfileEnvironment();
  void OnDebugCharacterTextures();
  void RemoveOverdrawTool();

  Ref<TabRow> tabs;
  std::vector<Ref<Object>> pages;
  Ref<Label> statusLabel;

  // --- information about this run
  Ref<Label> fpsLabel, buildNumberLabel, buildIdLabel, arenaPrototype, environmentLabel, infoServiceLabel,
      platformLabel, transactionLabel, uuidLabel, nextOpponentLabel, cameraLabel, protoDBLabel,
      screenAspectRatioLabel, assetServerLabel;

  Ref<Toggle> forceSeenAllToggle, headlessToggle;
  Ref<Toggle> matchmakingToggle, assetLoadingToggle, locLabelsToggle, statisticsToggle;
  Ref<Toggle> turnOrderToggle, turnPointerToggle, damageUIToggle, battleUIToggle, playerViewToggle;
  Ref<TextInput> targetID, cutsceneSort;
  Ref<Choices> cutsceneSelector, toolSelector, smokeSelector;

  std::vector<std::string> _scenes;
  double _lastTime = 0;  // when the frames were counted last
  int32_t _frames = 0;
  bool _showsCounter = false;  // shows the frame rate once the menu is closed, as they would overlap
};
