/*
 * Previews and requests the closing of a hero's open, empty slots. refresh() computes everything
 * from a copy of the hero's data: the slots to close, the returned items and the hero afterwards.
 * reset() passes these results to the confirmation dialog, which sends the request. The panel
 * redraws when onValuesChanged() reports its hero.
 */
#include "Skills/PsvResetPanel.h"

#include <algorithm>
#include <map>

#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "Serialize.h"
#include "Skills/PsvSideView.h"
#include "Skills/PsvSkillSolt.h"
#include "UI/HelpTips.h"
#include "Util/TableAdd.h"
#include "platform/Widgets.h"
#include "shared/heroes/PsvSkillTables.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(PsvResetPanel, "PsvSkill.PsvResetPanel");
REGISTER_DIALOG(PsvResetConfirmPanel, "PsvSkill.PsvResetConfirmPanel");

void PsvResetPanel::initNode() {
    need<PsvSideView>("left").letChoose(
        [this](int heroId) {
            m_heroId = heroId;
            refresh();
        },
        [this] { return std::set{m_heroId}; });
    need("reset").onTap([this] { reset(); });
    HelpTips::explainOnTap(need("help"), Serialize::text("hero_psvreset_help_tips"));
    refresh();
    observe(HeroManager::instance());
}

void PsvResetPanel::refresh() {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    std::unique_ptr<Hero> after;
    std::map<int, int64_t> returns;
    std::vector<int> closing;
    if (hero) {
        HeroInfo info = hero->getInfo();
        // An open slot without a skill has the entry 0. The positions are collected first, because
        // erasing an entry inside this loop would invalidate its iterator.
        for (const auto& [pos, skillId] : info.skills) {
            if (skillId == 0) closing.push_back(pos);
        }
        // Skills {1: 20, 2: 0, 3: 0} become {1: 20}, and the returns of slots 2 and 3 are added up
        // by item.
        for (const int pos : closing) {
            info.skills.erase(pos);
            tableAdd(returns, hero->getSoltByPos(pos)->getResetReturn());
        }
        after = Hero::create(info);
        after->setHeroInfo(info);
    }
    m_returns.clear();
    for (const auto& [id, count] : returns) m_returns.emplace_back(id, count);
    m_canBeReset = !closing.empty();
    need<Button>("reset").setEnabledLook(m_canBeReset);
    std::pair<const char*, const Hero*> sides[] = {{"left", hero}, {"right", after.get()}};
    for (const auto& [name, shown] : sides) {
        auto& side = need<PsvSideView>(name);
        side.show(shown, PsvSoltView::Use::kNone);
        // Must follow show(), which clears the marks.
        for (const int pos : closing) side.getSolts().getSolt(pos).setMark(PsvSoltView::Mark::kChanged);
    }
    // The right side points to slots of the old m_after until show() has replaced them, so the old
    // hero may be destroyed only now.
    m_after = std::move(after);
}

void PsvResetPanel::reset() {
    if (!m_canBeReset) return g_scene->showTipByKey("hero_ResetPassvieSkillError");
    // The price depends on the number of earlier resets. The hero exists here, because refresh()
    // allows a reset only if it found him.
    const int done = HeroManager::instance().getHasResetPassvieSkillTimes();
    openDialog<PsvResetConfirmPanel>({.heroUid = HeroManager::instance().getHero(m_heroId)->getUid(),
                                      .returnItems = m_returns,
                                      .needYuanBaoCount = ResetSkillConfig::priceAfter(done)});
}

void PsvResetConfirmPanel::initNode() {
    need<ItemRow>("items").show(m_args.returnItems);
    auto& ok = need<Button>("ok");
    if (m_args.needYuanBaoCount > 0)
        showPrice(ok, {ItemId::kDiamond, m_args.needYuanBaoCount});
    else
        ok.setString(Serialize::text("PsvSkill_free"));
    ok.onTap([this] {
        HeroManager::instance().onResetPsvSkillSlotRequest(m_args.heroUid);
        close();
    });
    need("cancel").onTap([this] { close(); });
}
