#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/ScreenOf.h"
#include "json/Enum.h"
#include "json/Value.h"

class TabRow;
class Widget;

// A screen about alliances: a row of tabs, and the view of the chosen one. The screen's parameter keeps the
// tab, and everything else that must last while another screen covers this one.
class BaseAllianceHUB : public ScreenOf<Json::Value> {
 public:
  JSON_MEMBER_ENUM(AllianceTabType, Alliance, Members, Store, Requests, Create, Join, Missions, Leaderboard,
                   None);
  static constexpr EventName<AllianceTabType> SelectTabEventName{"SelectTab"};
  static void Describe(Type<BaseAllianceHUB>& type);

  // The contents of a tab. They are created again each time the tab is chosen.
  class AllianceViewElement : public Component {
   public:
    static void Describe(Type<AllianceViewElement>& type) { type.Base<Component>(); }
    virtual void Setup(const Json::Value& data) = 0;
    virtual void Teardown() { _heard.End(); }

   protected:
    Listening _heard;  // until the teardown
  };

  using UIElement::OnExit;
  void OnEnter(const Json::Value& args) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 protected:
  struct Tab {
    AllianceTabType type;
    const char* layout;  // below Prefabs/UI/Alliance
  };
  static void Show(const char* uiKey, UILayerEnums layer, const char* trackedAs, AllianceTabType tab);

  virtual std::span<const Tab> Tabs() const = 0;
  virtual Json::Value DataFor(AllianceTabType tab) const;  // for the tab's view; here the player's own record
  virtual const char* GetTopBarName() const { return "tf_alliance_topbar_title"; }

  const Json::Value& Args() const { return _args; }
  Ref<TabRow> tabs;
  Listening _heard;  // while the screen is open

 private:
  void SelectTab(AllianceTabType tab);
  void BuildView(const Tab& tab);
  void TearDownView();
  void Introduce();

  Ref<Widget> tabParent;
  Ref<AllianceViewElement> _currentUI;
  AllianceTabType _currentTab = AllianceTabType::None;
  Json::Value _args;
};
