#include "Deputies/LegionSelectPanel.h"

#include "Deputies/LegionItemView.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTables.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"

REGISTER_DIALOG(LegionSelectPanel, "Hero.LegionSelectPanel");

LegionSelectPanel::LegionSelectPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroLegionList"; }

void LegionSelectPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    if (!hero) return addOpenCallBack([this] { close(); });
    const auto makeView = [this] {
        auto view = create<LegionItemView>(LegionItemView::Args{.primaryId = m_args.heroId});
        view->setSelectHandler([this](int deputyId) { select(deputyId); });
        return view;
    };
    for (const int id : hero->getConfig().legion) {
        if (!HeroConfig::find(id)) continue;
        auto& view = need("recommend").add(makeView());
        view.setModel(id);
        view.showFlag();
    }
    std::vector<int> others;
    for (const Hero* other : HeroManager::instance().getAllHeroGotWithSort()) {
        if (!hero->isRecommended(other->getId()) && hero->isCanAddDeputy(other->getId()))
            others.push_back(other->getId());
    }
    showRows(need("ScrollView"), std::move(others), makeView);
    observe(GameStageManager::instance());
}

// He is free now, unless something else has come up.
void LegionSelectPanel::onEmbattleHeros() {
    if (const int deputyId = std::exchange(m_leaving, 0)) select(deputyId);
}

void LegionSelectPanel::select(int deputyId) {
    HeroManager& heroes = HeroManager::instance();
    const Hero* hero = heroes.getHero(m_args.heroId);
    // Who is in this place already stays there.
    if (hero->getDeputyWithPos()[static_cast<size_t>(m_args.pos - 1)] == deputyId) return close();
    const HeroCheck check = hero->isCanAddDeputy(deputyId);
    if (!check && std::string_view(check.error) == HeroError::kInStageEmbattle) {
        openDialog<ConfirmPanel>({.text = Serialize::text("Legion_leaveLineUp"), .okHandler = [this, deputyId] {
                                      m_leaving = deputyId;
                                      GameStageManager::instance().unEmbattleHero(deputyId);
                                  }});
        return;
    }
    if (!check) return g_scene->say(check.error);
    heroes.onUpdateDeputyRequest(m_args.heroId, m_args.pos, deputyId);
    close();
}
