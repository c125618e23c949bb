/*
 * Lets the player choose a deputy and clears the obstacles before the request is sent. Each card
 * leads to select(), which either refuses, sends the request or asks for confirmation first. A
 * hero in the line-up has to leave it before he can become a deputy: select() stores him in
 * m_leaving and asks GameStageManager to remove him, and onEmbattleHeros() resumes when the
 * line-up has changed.
 */
#include "Deputies/LegionSelectPanel.h"

#include <algorithm>

#include "Deputies/LegionItemView.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSteps.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(LegionSelectPanel, "Hero.LegionSelectPanel");

LegionSelectPanel::LegionSelectPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/HeroLegionList"; }

void LegionSelectPanel::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    // Without the hero there is nothing to choose for. The dialog closes once it has opened, not
    // in the middle of its setup.
    if (!hero) return addOpenCallBack([this] { close(); });
    const auto makeView = [this] {
        auto view = create<LegionItemView>(LegionItemView::Args{.primaryId = m_args.heroId});
        view->setSelectHandler([this](int deputyId) { select(deputyId); });
        return view;
    };
    for (const int id : hero->getConfig().legion) {
        // The hero's table may name heroes that have no row of their own; these get no card.
        if (!HeroConfig::find(id)) continue;
        auto& view = need("recommend").add(makeView());
        view.setModel(id);
        view.showFlag();
    }
    std::vector<int> others, strongest;
    const auto group = HeroManager::instance().getSaintInfo().getStrongestGroup();
    for (const Hero* other : HeroManager::instance().getAllHeroGotWithSort()) {
        // Recommended heroes already have a card above, so they aren't listed twice. Both lists
        // keep the order of getAllHeroGotWithSort.
        if (!hero->isRecommended(other->getId()) && hero->isCanAddDeputy(other->getId()))
            (std::ranges::count(group, other) > 0 ? strongest : others).push_back(other->getId());
    }
    // With A, B and C in sorted order and B in the strongest group, the list becomes A, C, B.
    std::ranges::copy(strongest, std::back_inserter(others));
    showRows(need("ScrollView"), std::move(others), makeView);
    observe(GameStageManager::instance());
}

// Called when the line-up has changed. If a hero has left the line-up to become the deputy, select() continues with
// him.
void LegionSelectPanel::onEmbattleHeros() {
    // The exchange clears m_leaving before select() runs, so later changes of the line-up don't
    // repeat the choice. With 0, the change has nothing to do with this dialog. The player has
    // already confirmed, hence the true.
    if (const int deputyId = std::exchange(m_leaving, 0)) select(deputyId, true);
}

void LegionSelectPanel::select(int deputyId, bool isSure) {
    HeroManager& heroes = HeroManager::instance();
    const Hero* hero = heroes.getHero(m_args.heroId);
    // If the selected hero is already the deputy at this position, there is nothing to change.
    if (hero->getDeputyWithPos()[static_cast<size_t>(m_args.pos - 1)] == deputyId) return close();
    const HeroCheck check = hero->isCanAddDeputy(deputyId);
    // Being in the line-up is the one refusal that can be resolved here, so it leads to a question
    // instead of a tip.
    const bool isInLineUp = !check && std::string_view(check.error) == HeroError::kInStageEmbattle;
    if (!check && !isInLineUp) return g_scene->showTipByKey(check.error);
    // isSure skips only the warning about a strongest hero. The checks above run again on the
    // second pass, because the state may have changed in the meantime.
    const bool losesPower = !isSure && HeroSteps::isStrongest(mustExist(heroes.getHero(deputyId)));
    if (!losesPower && !isInLineUp) {
        heroes.onUpdateDeputyRequest(m_args.heroId, m_args.pos, deputyId);
        return close();
    }
    // If both reasons apply, only the warning about the strongest hero is shown, and one
    // confirmation covers both.
    openDialog<ConfirmPanel>({
        .text = Serialize::text(losesPower ? "Legion_takeStrongest" : "Legion_leaveLineUp"),
        .okHandler =
            [this, deputyId, isInLineUp] {
                if (!isInLineUp) return select(deputyId, true);
                // The hero must be stored before the removal starts, since onEmbattleHeros()
                // relies on it to continue.
                m_leaving = deputyId;
                GameStageManager::instance().unEmbattleHero(deputyId);
            },
    });
}
