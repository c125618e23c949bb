/*
 * Transfers the passive skills of one hero to another, slot by slot. The first dialog collects the
 * two heroes and checks that the target has an open slot for each skill of the source. The second
 * shows the result on a temporary hero, asks for the price and sends the request. When the
 * transfer is reported, the first dialog clears its choice, while the second plays an animation
 * and closes itself.
 */
#include "Skills/PsvTransPanel.h"

#include "Item/Balance.h"
#include "Item/ItemRow.h"
#include "LineUp/StageHeroItemView.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Skills/PsvSideView.h"
#include "Skills/PsvSkillSolt.h"
#include "UI/HelpTips.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(PsvTransPanel, "PsvSkill.PsvTransPanel");
REGISTER_DIALOG(PsvTransResultPreviewPanel, "PsvSkill.PsvTransResultPreviewPanel");

// ---------------------------------------------------------------- choice of the two heroes

void PsvTransPanel::initNode() {
    letChoose("source", &Args::sourceId);
    letChoose("target", &Args::targetId);
    need("confirm").onTap([this] { openPreviewDialog(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("hero_psvtrans_help_tips"));
    refresh();
    observe(HeroManager::instance());
}

// `heroId` tells which field of m_heroes this side fills. Both chosen heroes are left out of
// either list, so nobody can be source and target at once.
void PsvTransPanel::letChoose(const char* side, int Args::* heroId) {
    need<PsvSideView>(side).letChoose(
        [this, heroId](int chosenId) {
            m_heroes.*heroId = chosenId;
            refresh();
        },
        [this] { return std::set{m_heroes.sourceId, m_heroes.targetId}; });
}

void PsvTransPanel::refresh() {
    const Hero *source = m_heroes.getSource(), *target = m_heroes.getTarget();
    auto& targetSide = need<PsvSideView>("target");
    need<PsvSideView>("source").show(source, PsvSoltView::Use::kOnlyOpen);
    targetSide.show(target, PsvSoltView::Use::kOnlyOpen);
    // An empty slot of the source also empties the target's slot. With source {10, 0} and target
    // {20, 30}, both slots of the target are marked. The marks must follow show(), which clears
    // them.
    for (int pos = 1; source && target && pos <= Hero::kPsvSolts; ++pos) {
        const int64_t held = target->getSoltByPos(pos)->getPsvSkillId();
        if (held > 0 && held != source->getSoltByPos(pos)->getPsvSkillId())
            targetSide.getSolts().getSolt(pos).setMark(PsvSoltView::Mark::kLost);
    }
    const auto [skills, locked] = getWay();
    need<Button>("confirm").setEnabledLook(skills > 0 && locked.empty());
}

// Counts the skills of the source and collects the positions where the target's slot is still
// closed. If the source has skills in slots 1 and 3 and the target's slot 3 is closed, the result
// is 2 skills and locked {3}. Unless both heroes are chosen, both parts stay empty.
PsvTransPanel::Way PsvTransPanel::getWay() const {
    const Hero *source = m_heroes.getSource(), *target = m_heroes.getTarget();
    Way way;
    for (int pos = 1; source && target && pos <= Hero::kPsvSolts; ++pos) {
        if (source->getSoltByPos(pos)->isEmpty()) continue;
        ++way.skills;
        if (!target->getSoltByPos(pos)->isUnlock()) way.locked.push_back(pos);
    }
    return way;
}

// Repeats the conditions behind the button's look, so that each obstacle gets its own message.
// Closed slots also blink.
void PsvTransPanel::openPreviewDialog() {
    if (!m_heroes.getSource() || !m_heroes.getTarget()) return g_scene->showTipByKey("PsvSkill_chooseHero");
    const auto [skills, locked] = getWay();
    if (skills == 0) return g_scene->showTipByKey("PsvSkill_nothingToTransfer");
    if (!locked.empty()) {
        constexpr int kSoltLocked = 10426;
        g_scene->handleErrorCode(kSoltLocked);
        for (const int pos : locked) need<PsvSideView>("target").getSolts().getSolt(pos).showChosenEffect();
        return;
    }
    openDialog<PsvTransResultPreviewPanel>(m_heroes);
}

void PsvTransPanel::onTransPsvSkill(int, int) {
    m_heroes = {};
    refresh();
}

void PsvTransPanel::onValuesChanged(int heroId) {
    if (heroId == m_heroes.sourceId || heroId == m_heroes.targetId) refresh();
}

// ---------------------------------------------------------------- preview

namespace {

constexpr int kTransferItem = 130;  // row of ItemConfig

bool isFree() { return HeroManager::instance().getLeftTransFreeTimes() > 0; }

// One transfer item goes before diamonds, even if the player has both.
RewardItem getPrice() {
    if (DepotManager::instance().getItemCount(kTransferItem) > 0) return {kTransferItem, 1};
    return {ItemId::kDiamond, HeroManager::instance().getNextPsvSkillTransCost()};
}

}  // namespace

void PsvTransResultPreviewPanel::initNode() {
    const Hero *source = m_heroes.getSource(), *target = m_heroes.getTarget();
    // Closes the dialog only after it has opened, not in the middle of its setup.
    if (!source || !target) return addOpenCallBack([this] { close(); });
    showResult(*source, *target);
    refreshPrice();
    need("confirm").onTap([this] { confirm(); });
    observe(HeroManager::instance());
    observe(DepotManager::instance());
}

// Only slots with an entry in the target's data are overwritten. A skill counts as lost only if
// the result has it in no slot: with target {20, 30} and source {30, 0}, skill 30 moves to slot 1
// and is marked as new there, and only 20 is lost.
void PsvTransResultPreviewPanel::showResult(const Hero& source, const Hero& target) {
    HeroInfo info = target.getInfo();
    for (auto& [pos, skillId] : info.skills) skillId = static_cast<int>(source.getSoltByPos(pos)->getPsvSkillId());
    // Has to be a member: the slot views keep pointers to its slots, and showCard() reads its
    // quality later.
    m_result = Hero::create(info);
    m_result->setHeroInfo(info);
    need<StageHeroItemView>("cardPlace.card").setModel(m_result.get());

    auto& solts = need<PsvSoltsView>("solts");
    solts.show(m_result.get(), PsvSoltView::Use::kNone);
    RewardList lost;
    for (int pos = 1; pos <= Hero::kPsvSolts; ++pos) {
        const int before = static_cast<int>(target.getSoltByPos(pos)->getPsvSkillId());
        const int64_t after = m_result->getSoltByPos(pos)->getPsvSkillId();
        if (after > 0 && after != before) solts.getSolt(pos).setMark(PsvSoltView::Mark::kNew);
        if (before > 0 && !m_result->getSoltByPsvSkillId(before)) lost.emplace_back(before, 0);
    }
    need("lost").setVisible(!lost.empty());
    need("none").setVisible(lost.empty());
    need<ItemRow>("lost.skills").show(lost);
}

void PsvTransResultPreviewPanel::refreshPrice() {
    need("price.mianfei").setVisible(isFree());
    need("price.cost").setVisible(!isFree());
    need<Cost>("price.cost").show(getPrice());
}

void PsvTransResultPreviewPanel::confirm() {
    // Has its own copy of the two ids, so it doesn't depend on this dialog's members when the
    // question calls it later.
    const auto transfer = [heroes = m_heroes] {
        HeroManager::instance().onTransPsvSkillRequest(heroes.getSource()->getUid(), heroes.getTarget()->getUid());
    };
    // A free transfer starts without a further question. The dialog stays open in both cases,
    // until onTransPsvSkill() arrives.
    if (isFree()) return transfer();
    const RewardItem price = getPrice();
    openDialog<CostConfirmPanel>({.cost = price.count,
                                  .costId = price.id,
                                  .desc = Serialize::text("PsvSkill_transferTitle"),
                                  .okHandler = transfer});
}

void PsvTransResultPreviewPanel::onTouchMask(const Touch&) {
    // Once the animation runs, a tap beside the dialog no longer closes it; showCard() does that
    // at its end.
    if (!m_isRunning) close();
}

void PsvTransResultPreviewPanel::onTransPsvSkill(int, int) {
    constexpr float kDark = 0.5f;
    // A second report must not start the animation again.
    if (std::exchange(m_isRunning, true)) return;
    for (const char* part : {"lost", "none", "price", "confirm", "close", "cardPlace.card"})
        need(part).setVisible(false);
    Audio::playEffect("Recruit_AppearCard.mp3");
    setTimer(kDark, [this] { showCard(); });
}

void PsvTransResultPreviewPanel::showCard() {
    constexpr float kSmall = 0.1f, kShown = 1.7f;
    Node &place = need("cardPlace"), &card = need("cardPlace.card");
    // The sound depends on the hero's quality and starts with an event of the animation, not with
    // the animation itself.
    const char* sound = m_result->getQuality() == Quality::kOrange ? "Recruit_ChengKa.mp3" : "Recruit_Common.mp3";
    playEffect(place, "ChouKa01", {place.getContentSize().width / 2, place.getContentSize().height / 2},
               {.listener = {.onAnimationEvent = [sound](const std::string&) { Audio::playEffect(sound); }}}, -1);
    card.setVisible(true);
    // The card starts transparent and at a tenth of its size, so that the actions below can let it
    // appear.
    card.setOpacity(0);
    card.setScale(kSmall);
    card.runAction(parallel(fadeTo(0.4f, 255), scaleTo(1.2f, 1).eased(Ease::BackOut)));
    need("chenggongtext").setVisible(true);
    // Closes 1.7 + 0.8 = 2.5 seconds after the card appears, about 3 seconds after the report.
    m_csNode->runAction(sequence(delay(kShown), fadeTo(0.8f, 0), call([this] { close(); })));
}
