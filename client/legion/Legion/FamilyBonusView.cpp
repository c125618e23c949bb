/*
 * Lists the dividend of each post at the current level of the hall, highlights the player's post
 * and requests his share. Each refresh builds the list anew from the tables and then restores the
 * scroll position.
 */
#include "Legion/FamilyBonusView.h"

#include <algorithm>

#include "Item/ItemRow.h"
#include "Item/ItemUtil.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/Text.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/FamilyTables.h"

REGISTER_DIALOG(FamilyBonusView, "Family.FamilyBonusView");

namespace {

// Lists the rewards, two per line.
std::string textOf(const FamilyPairs& rewards) {
    std::string text;
    // A separator stands before each reward but the first: at odd indexes a comma, at even ones a
    // line break. Three rewards give two on the first line and one on the second.
    for (size_t i = 0; i < rewards.size(); ++i) {
        if (i > 0) text += i % 2 ? "、" : "\n";
        text += ItemUtil::getName(rewards[i].first) + "x" + Text::formatCount(rewards[i].second);
    }
    return text;
}

}  // namespace

void FamilyBonusView::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("family_BonusView_1"));
    need("take").onTap([] {
        // The state of the building is read at the tap, as it may have changed since the dialog
        // opened.
        if (FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kYiShiTing).isNormal())
            FamilyManager::instance().onFamilyBonusRequest();
        else
            g_scene->showTipByKey("family_BonusView_2");
    });
}

void FamilyBonusView::refresh(const FamilyModel& family) {
    // A hall below level 1 shows the shares of level 1.
    const int hall = std::max(FamilyBuildManager::instance().getBuildingLevel(FamilyBuildType::kYiShiTing), 1);
    const int own = static_cast<int>(FamilyManager::instance().getMySelfTitle());
    // A copy, so that sorting leaves the shared table in its order.
    std::vector<FamilyPowerConfig> posts = FamilyPowerConfig::rows();
    std::ranges::sort(posts, {}, &FamilyPowerConfig::sequence);
    auto& list = need<ScrollView>("posts");
    // Both values must be read before clear(). On the first filling there is no earlier position
    // to restore.
    const bool isFilled = !list.getItems().empty();
    const Vec position = list.getInnerPosition();
    list.clear();
    for (const FamilyPowerConfig& post : posts) {
        const auto share = LegionShareConfig::of(hall, post.id);
        // Posts without a share at this level get no row.
        if (!share) continue;
        const bool isOwn = post.id == own;
        const auto row = Layout::load("MenuScene/NodeUI/FamilyBonusList");
        row->need<ThemeBox>("row").setLook(isOwn ? Look::ListRowSelected : Look::ListRow);
        row->need<Label>("post").setString(post.title);
        row->need<Label>("post").setColorId(isOwn ? "G2" : "A2");
        row->need<Label>("rewards").setString(textOf(share->office));
        row->need<Label>("rewards").setColorId(isOwn ? "G2" : "New2");
        list.pushNode(row);
    }
    if (isFilled) list.setInnerPosition(position);
    const auto share = LegionShareConfig::of(hall, own);
    need<ItemRow>("share").show(share ? rewardsOf(share->office) : RewardList());
    auto& take = need<Button>("take");
    take.setEnabledLook(!family.getBonusState());
    take.setString(Serialize::text(family.getBonusState() ? "family_BonusView_3" : "family_take"));
}
