#include "game/system/services/AchievementsHub.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/system/services/AndroidAchievementManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/OutsideLink.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

const Json::Registered<AchievementRow> registeredRow;
const Json::Registered<AchievementsHub> registered;
const OutsideLink::Screen linked(AchievementsHub::UIKey);

}  // namespace

void AchievementRow::Describe(Type<AchievementRow>& type) {
  type.Base<Component>();
  JSON_FIELDS(AchievementRow, title, description, points, earned, medal);
}

void AchievementsHub::Describe(Type<AchievementsHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(AchievementsHub, grid, scrollView, rowTemplate, summary);
}

void AchievementsHub::Show() {
  App().GetURLHandler().HandleURL("ui://show?uikey=achievements.ui&uitransition=FadeOutInViaBlack");
}

void AchievementsHub::OnEnter(int32_t, const std::any&) {
  UITopBarHub::Show(*this, {.name = T("achievements_title"), .onBack = {this, &AchievementsHub::OnBack}});
  ShowRows();
  // The player may have signed in after the start of the game.
  App().GetAndroidAchievementManager().GetAchievementsFromServer({this, &AchievementsHub::ShowRows});
}

void AchievementsHub::OnBack() {
  Screens::Leave(PanelId);
}

void AchievementsHub::ShowRows() {
  for (const Ref<AchievementRow>& row : grid->Owner().GetAllInTree<AchievementRow>())
    Object::Destroy(&row->Owner());
  int32_t earned = 0, points = 0, count = 0;
  for (const auto& achievement : App().GetAndroidAchievementManager().AchievementDataList()) {
    const Ref<Object> copy = Object::Copy(rowTemplate->Owner(), &grid->Owner());
    copy->SetActive(true);
    const Ref<AchievementRow> row = copy->Get<AchievementRow>();
    const bool isEarned = achievement.AchievementRef && achievement.AchievementRef->completed;
    row->title->SetText(T(achievement.Name));
    row->description->SetText(T(achievement.Description));
    row->points->SetText(std::to_string(achievement.Points));
    row->earned->SetActive(isEarned);
    row->medal->SetDesaturated(!isEarned);
    ++count;
    if (isEarned) ++earned, points += achievement.Points;
  }
  grid->Reposition();
  scrollView->ShowStart();
  summary->SetText(GamesPlatform::Authenticated()
                       ? T("achievements_summary", {{"earned", std::to_string(earned)},
                                                    {"count", std::to_string(count)},
                                                    {"points", std::to_string(points)}})
                       : T("achievements_signed_out"));
}
