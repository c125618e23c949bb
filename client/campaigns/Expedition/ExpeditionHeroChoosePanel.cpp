#include "Expedition/ExpeditionHeroChoosePanel.h"

#include "Serialize.h"
#include "UI/ShowRows.h"

REGISTER_DIALOG(ExpeditionHeroChoosePanel, "Expedition.ExpeditionHeroChoosePanel");

void ExpeditionHeroChoosePanel::initNode() {
    need("button2").onTap([this] {
        if (m_args.selected == 0) return g_scene->say("Expedition_chooseHero");
        if (m_args.selectHandler) m_args.selectHandler(m_args.selected);
        close();
    });
    refresh();
}

void ExpeditionHeroChoosePanel::refresh() {
    const auto choose = [this](const ExpeditionTarget& hero) {
        m_args.selected = hero.id;
        refresh();
    };
    showRows<ExpeditionHeroSlotView>(
        need("ScrollView"), m_args.list,
        ExpeditionHeroSlotView::Choice{choose, [this](const ExpeditionTarget& h) { return h.id == m_args.selected; }});
}
