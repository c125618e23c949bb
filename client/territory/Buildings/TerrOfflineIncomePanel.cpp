/*
 * Lists the offline income by building and hands the collection over to the caller's handler. The
 * rows are built once, while the time texts are calculated again when the player buys a higher
 * limit. Both read from m_args, which the dialog keeps for its whole life.
 */
#include "Buildings/TerrOfflineIncomePanel.h"

#include "Buildings/TerrUtil.h"
#include "Item/ItemNode.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "Vip/PrivilegeManager.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

REGISTER_DIALOG(TerrOfflineIncomePanel, "Territory.TerrOfflineIncomePanel");

TerrOfflineIncomePanel::TerrOfflineIncomePanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/Building6";
}

void TerrOfflineIncomePanel::initNode() {
    constexpr int kColumns = 2;
    auto& list = need<ScrollView>("list");
    int number = 0;
    for (const TerrOfflineIncome::Row& income : m_args.income.rows) {
        const auto row = Layout::load("MenuScene/NodeUI/Building6Item");
        row->setName("item" + std::to_string(++number));
        const TerrBuild& build = mustExist(TerrBuildManager::instance().getBuildBy(income.buildId));
        TerrUtil::setBuildingImage(row->need<Sprite>("building"), build);
        row->need<Label>("buildName").setString(build.getName());
        row->need<ItemNode>("item").initItem(income.itemId);
        row->need<Label>("number").setString(std::to_string(income.count));
        list.pushNode(row, row->getContentSize(), kColumns);
    }
    fitToList(*m_csNode, list);
    need("button").setCareful(false);
    need("button").onTap([this] {
        // A second tap while the dialog is closing must not collect again.
        if (isClosing()) return;
        // The handler is copied before close(), so that the call doesn't depend on m_args still
        // existing. It may be empty.
        const auto pickUp = m_args.pickUpHandler;
        close();
        if (pickUp) pickUp();
    });
    refreshTime();
    observe(TerrBuildManager::instance());
}

void TerrOfflineIncomePanel::refreshTime() {
    constexpr int kHour = 3600;
    // The limit is in seconds. With 28800 from the privilege and two purchases, each worth 3600
    // for example, it would be 36000, shown below as 10 hours. The division drops a started hour.
    const int64_t limit = PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kTerrOfflineLimit) +
                          int64_t(m_args.income.timeLimit) * kTerrOfflineTimeBuyOnce;
    const int64_t time = m_args.income.time;
    need<Label>("time").setString(Serialize::format("Territory_offline_time", formatTime("H:M:S", time)));
    // Time beyond the limit doesn't count: after 12 hours with a limit of 10, the label above
    // shows 12 and this one 10.
    need<Label>("timeTips")
        .setString(Serialize::format("Territory_offline_counts", formatSecondInCn(double(std::min(time, limit)))));
    need<Label>("maxTime").setString(Serialize::format("Territory_offline_most", limit / kHour));
}

void TerrOfflineIncomePanel::onBuyOfflineTimeLimit(int times) {
    // The number replaces the old one, so it must be the total of purchases and not an increase.
    m_args.income.timeLimit = times;
    refreshTime();
}
