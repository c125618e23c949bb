/*
 * Builds a row of hero places side by side and fills them from a list of heroes. init() creates
 * the places, so it has to run before show() and setRemoveHandler(), which loop over them.
 * showOwn() turns uids into hero data and passes them on to show(), where the places are updated.
 */
#include "LineUp/PeakContestTeamRow.h"

#include <string>

#include "Hero/HeroManager.h"
#include "LineUp/LineUp.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement teamRowElement("TeamRow", [](LayoutElement& e) {
    return create<PeakContestTeamRow>(
        PeakContestTeamRow::Look{e.number("slot", 72), e.number("gap", 8), e.flag("gaps")});
});

void PeakContestTeamRow::init() {
    // The last place has no gap after it. With slot 52, gap 8 and six places, the step is 60 and
    // the width is 6 * 60 - 8 = 352.
    const float step = m_look.slot + m_look.gap;
    setContentSize({kLineUpSize * step - m_look.gap, m_look.slot});
    for (int i = 0; i < kLineUpSize; ++i) {
        auto slot = create<PeakContestTeamItemView>();
        slot->setName("hero" + std::to_string(i + 1));
        slot->setAnchorPoint({});
        slot->setScale(m_look.slot / slot->getContentSize().width);
        slot->setPosition(static_cast<float>(i) * step, 0);
        slot->showGap(m_look.showsGaps);
        addChild(slot);
        m_slots.push_back(std::move(slot));
    }
}

void PeakContestTeamRow::show(const Infos& heroes, bool isHidden) {
    for (size_t i = 0; i < m_slots.size(); ++i) {
        // Places past the end of the list get an empty Info, so that heroes of an earlier, longer
        // list don't stay visible.
        m_slots[i]->setModel(i < heroes.size() ? heroes[i] : ArenaHeroView::Info());
        m_slots[i]->setHide(isHidden);
        // Has to follow setModel(), because it asks for the hero who is in the place now.
        m_slots[i]->showX(m_canRemove && m_slots[i]->getModel().heroId != 0);
    }
}

void PeakContestTeamRow::showOwn(const std::vector<int64_t>& uids) {
    Infos heroes;
    for (const int64_t uid : uids) heroes.push_back(ArenaHeroView::infoOf(HeroManager::instance().getHeroByUid(uid)));
    show(heroes);
}

void PeakContestTeamRow::setRemoveHandler(PeakContestTeamItemView::Handler handler) {
    m_canRemove = true;
    for (const auto& slot : m_slots) slot->setSelectHandler(handler);
}
