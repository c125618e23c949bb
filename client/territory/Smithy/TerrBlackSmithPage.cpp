/*
 * Connects a smithy page to the building's state and redraws the parts that a notification
 * affects. onEnter() subscribes to the page's job, the forge and the depot and then draws
 * everything once. After that, bag changes, time ticks and fortune changes update parts of the
 * page, while job and master changes go through refresh(). The job area itself is left to the node
 * from getPolyNode().
 */
#include "Smithy/TerrBlackSmithPage.h"

#include "Serialize.h"
#include "Smithy/TerrBlackSmithJobNode.h"
#include "Smithy/TerrBlackSmithWorkerPanel.h"
#include "Smithy/TerrFortunePanel.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Utf8.h"

void TerrBlackSmithPage::initNode() {
    getPolyNode().init();
    need("yunshi.xiangqingdi").onTap([] { g_scene->openDialog("Territory.TerrBlackSmithHelpDetailPanel"); });
    need("yunshi.jiantou").onTap([this] { g_scene->openDialog<TerrFortunePanel>({.isEquipMake = isMakingEquip()}); });
    need("rongheshi.weiguyong.jiahao_rongheshi").onTap([this] {
        g_scene->openDialog<TerrBlackSmithWorkerPanel>({.isEquipMake = isMakingEquip()});
    });
}

void TerrBlackSmithPage::onEnter() {
    NodeUI::onEnter();
    observe(m_job);
    observe(m_build.forge());
    observe(DepotManager::instance());
    // The handler ignores its arguments and reads the fortune from the building, so zeros serve
    // for the first drawing.
    onPloyFortuneChange(0, 0);
    refresh();
}

void TerrBlackSmithPage::refresh() {
    refreshMaster();
    getPolyNode().refresh();
}

void TerrBlackSmithPage::itemUpdate(const RewardList&) { getPolyNode().followBag(); }
void TerrBlackSmithPage::updateQueueTime(int64_t, int) { getPolyNode().refreshTime(); }
void TerrBlackSmithPage::onPloyAccerlate(int queueId, int64_t leftBefore) {
    // Both jobs announce their acceleration through the same forge, so the id keeps a page from
    // animating the other page's job.
    if (queueId == m_job.getId()) getPolyNode().playAccAnimation(leftBefore);
}

void TerrBlackSmithPage::onPloyFortuneChange(int, int) {
    refreshFortuneNode(need("yunshi.sign"), need<Label>("yunshi.xiangqingdi.value"));
    getPolyNode().refreshPreviewUI();
}

void TerrBlackSmithPage::refreshMaster() {
    constexpr int kHour = 3600;
    const auto [times, derate] = getMaster();
    Node& place = need("rongheshi");
    place.need("yiguyong").setVisible(times > 0);
    place.need("weiguyong").setVisible(times == 0);
    // The saved seconds are shown as whole hours: a derate of 7200 gives 2, and a remainder is
    // dropped.
    place.need<Label>("gytime").setString(
        Serialize::format(isMakingEquip() ? "Smith_engraver_saves" : "Smith_melter_saves", derate / kHour));
    place.need<Label>("yiguyong.rhstime").setRichText(Serialize::format("Smith_masterTimes", times));
    place.need<Art>("yiguyong.smith").setArt({.name = m_job.isRunning() ? "smith" : "smith-idle", .scale = 1.06f});
}

void refreshFortuneNode(Node& sign, Label& value) {
    constexpr struct {
        const char *ground, *text;
    } kSteps[] = {
        {"5E5A55", "8E8A84"}, {"7A5A34", "C9A06A"}, {"3E8A68", "9FD9B8"}, {"C98A2A", "FFDF92"}, {"C4452C", "FFB08A"}};
    const TerrBuildingTieJiangPu& build = TerrBuildingTieJiangPu::get();
    const LuckyConfig& luck = LuckyConfig::of(build.getFortune());
    // res_id counts from 1 and must stay within the five steps above, since it is used as an index
    // without a check.
    const auto& [ground, text] = kSteps[luck.res_id - 1];
    sign.need<Art>("mirror").setTones(ground);
    sign.need("lianlu").setVisible(luck.id > 1);
    // The name is split by UTF-8 characters, with at as a byte offset and i as the label number.
    // Four characters of three bytes each start at 0, 3, 6 and 9 and fill text1 to text4; the sign
    // needs a label for each character.
    for (size_t at = 0, i = 1; at < luck.name.size(); ++i) {
        const size_t end = Utf8::next(luck.name, at);
        auto& character = sign.need<Label>("text" + std::to_string(i));
        character.setString(luck.name.substr(at, end - at));
        character.setColorId(text);
        at = end;
    }
    value.setString(std::to_string(build.getFortune()));
}
