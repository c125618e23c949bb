/*
 * Provides three dialogs around the reward pool: what each pool level holds, which members drew
 * most often, and who drew what. The first one shows config tables alone, while the other two read
 * the shared state through invasion() once, when their nodes are set up, and register no observer
 * here. Lists are built by showRows, which hands each element to the setModel of an item view.
 */
#include "Dialog.h"
#include "Invasion/LegionAbossManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemRow.h"
#include "Item/ItemUtil.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "Util/Text.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

// ---------------------------------------------------------------- rewards of each pool level

class LegionAbossRewardsItemView : public NodeView {
public:
    LegionAbossRewardsItemView() { fileName = "MenuScene/NodeUI/FamilyActiveBossRewardItem"; }
    // The id must belong to a row of LegionActiveItemConfig. The item shows what a single draw
    // gives, and num2 how many such rewards a full pool has.
    void setModel(int id) {
        const LegionActiveItemConfig& row = *LegionActiveItemConfig::find(id);
        need<ItemNode>("item").initItem(row.item_id, row.num);
        need<Label>("num2").setString("X" + std::to_string(row.count));
    }
};

class LegionAbossRewardsPanel : public Dialog {
public:
    LegionAbossRewardsPanel() { fileName = "MenuScene/NodeUI/FamilyActiveBossReward"; }

protected:
    void initNode() override {
        for (const LegionActivePoolConfig& row : LegionActivePoolConfig::rows()) {
            // The row ids must match the names of the tab nodes in the layout: id 2 needs a node
            // "tep2".
            const std::string tab = "tep" + std::to_string(row.id);
            // Capturing row by reference works because it refers to an element of the config
            // table, which outlives the dialog, and not to a copy made for the loop.
            addTabButton(tab, need(tab), [this, &row] {
                show(row);
                return true;
            });
        }
        // Has to follow the loop, since a tab must be added before it can be selected.
        selectTabButton("tep1");
    }

private:
    void show(const LegionActivePoolConfig& row) {
        const auto [people, damage] = row.pool_condition;
        need<Label>("condition")
            .setRichText(Serialize::format("LegionAboss_condition", people, Text::formatCount(damage)));
        // The list node is shared by all tabs, so without this a new level would appear at the
        // position to which the last one was scrolled.
        need<ScrollView>("list").scrollToTop();
        showRows<LegionAbossRewardsItemView>(need("list"), row.reward_id);
    }
};
REGISTER_DIALOG(LegionAbossRewardsPanel, "LegionAboss.LegionAbossRewardsPanel");

// ---------------------------------------------------------------- members with the most draws

class LegionAbossLuckyDrawTimesPanel : public Dialog {
public:
    LegionAbossLuckyDrawTimesPanel() { fileName = "MenuScene/NodeUI/FamilyActiveBossPlayer"; }

protected:
    void initNode() override {
        constexpr size_t kPlaces = 3;
        const auto& drawers = invasion().getLuckyDrawTimesList();
        // The layout has a fixed number of places, so the loop runs over them and not over the
        // members. With two drawers, i = 2 finds none, and "player3" gets no icon, the text for
        // nobody and 0 draws.
        for (size_t i = 0; i < kPlaces; ++i) {
            const Node& place = need("player" + std::to_string(i + 1));
            // The index can serve as the place because the list is already sorted by rank.
            const LegionAbossData::Drawer* drawer = i < drawers.size() ? &drawers[i] : nullptr;
            place.need("icon").setVisible(drawer != nullptr);
            if (drawer) setPlayerIconNodeImage(place.need<Sprite>("icon"), drawer->icon, drawer->name);
            place.need<Label>("name").setString(drawer ? drawer->name : Serialize::text("LegionAboss_nobody"));
            place.need<Label>("times").setString(std::to_string(drawer ? drawer->times : 0));
        }
        need<ItemRow>("reward").show(rewardsOf(LegionAbossData::getConfig().final_reward));
        HelpTips::explainOnTap(need("help"), Serialize::text("legion_aboss_rank_tips"));
    }
};
REGISTER_DIALOG(LegionAbossLuckyDrawTimesPanel, "LegionAboss.LegionAbossLuckyDrawTimesPanel");

// ---------------------------------------------------------------- records of the draws

class LegionAbossRecordItemView : public NodeView {
public:
    LegionAbossRecordItemView() { fileName = "MenuScene/NodeUI/FamilyActiveBossRecordItem"; }
    // record.row needs no null check, as updateRecord() stores just records with a known reward.
    void setModel(const LegionAbossData::Record& record) {
        const int item = record.row->item_id;
        const std::string name = Serialize::fill("<Q%d>%s", ItemUtil::getQuality(item), ItemUtil::getName(item));
        // The member's name is free text inside rich text, so it is escaped to keep characters in
        // it from being read as markup. The item's name must stay unescaped, because it carries
        // the tag for its quality, such as <Q4>.
        need<Label>("text").setRichText(Serialize::format("LegionAboss_record", Label::escape(record.name), name,
                                                          Text::formatCount(record.row->num)));
    }
};

class LegionAbossRecordPanel : public Dialog {
public:
    LegionAbossRecordPanel() { fileName = "MenuScene/NodeUI/FamilyActiveBossRecord"; }

protected:
    void initNode() override {
        auto& list = need<ScrollView>("tray.list");
        showRows<LegionAbossRecordItemView>(list, invasion().getRecord());
        // Comes after showRows, because the dialog can be fitted to the list only when the rows
        // are in it.
        fitToList(*m_csNode, list);
    }
};
REGISTER_DIALOG(LegionAbossRecordPanel, "LegionAboss.LegionAbossRecordPanel");

}  // namespace
