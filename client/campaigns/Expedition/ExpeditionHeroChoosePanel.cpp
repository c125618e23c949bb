#include "Expedition/ExpeditionHeroChoosePanel.h"

#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(ExpeditionHeroChoosePanel, "Expedition.ExpeditionHeroChoosePanel");

void ExpeditionHeroChoosePanel::initNode() { refresh(); }

void ExpeditionHeroChoosePanel::refresh() {
    const auto choose = [this](const ExpeditionTarget& hero) {
        m_args.selected = hero.id;
        refresh();
    };
    showRows<ExpeditionHeroSlotView>(
        need("ScrollView"), m_args.list,
        ExpeditionHeroSlotView::Choice{.choose = choose,
                                       .isChosen = [this](const auto& hero) { return hero.id == m_args.selected; },
                                       .showsPower = true});
    onTapIf(
        need<Button>("button2"),
        [this] { return m_args.selected == 0 ? Serialize::text("Expedition_chooseHero") : ""; },
        [this] {
            if (m_args.selectHandler) m_args.selectHandler(m_args.selected);
            close();
        });
}
