/*
 * Lists the heroes who pass canSelect() as cards and reports the one that the player taps.
 * initNode() collects the ids once, and showRows() gets a function that creates a card for a row.
 * A tap calls the handler and then closes the dialog. The cards refer to the troops in m_args, so
 * these must stay in place while the cards exist.
 */
#include "LineUp/StageSelectHeroPanel.h"

#include <algorithm>

#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"

namespace {

// Shows a hero with the soldiers in StageSelectHeroPanel::Args::troops.
class ChoiceView : public StageHeroItemView {
public:
    explicit ChoiceView(const std::map<int, Troops>& troops) : m_soldiers(troops) {}
    // Hides the overloads of the base class, so a call with an id looks for given soldiers first
    // and falls back to the hero's maximum.
    void setModel(int heroId) {
        const Troops* soldiers = findIn(m_soldiers, heroId);
        soldiers ? StageHeroItemView::setModel(heroId, *soldiers) : StageHeroItemView::setModel(heroId);
    }

private:
    const std::map<int, Troops>& m_soldiers;
};

}  // namespace

REGISTER_DIALOG(StageSelectHeroPanel, "Stage.StageSelectHeroPanel");

StageSelectHeroPanel::StageSelectHeroPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/LineUpChoose";
}

bool StageSelectHeroPanel::canSelect(const Hero& hero) const {
    const auto& pick = m_args.pick;
    // Exclusions win over `pick`: with haveSelected {10} and pick {10, 20}, only hero 20 remains.
    // A `pick` that is set but empty allows no hero, while an unset one allows all who aren't
    // excluded.
    return !m_args.haveSelected.contains(hero.getId()) && !(m_args.excludeRedHero && hero.isRed()) &&
           (!pick || std::ranges::count(*pick, hero.getId()) > 0);
}

void StageSelectHeroPanel::initNode() {
    auto heroes = getFighterIds([this](const Hero& hero) { return canSelect(hero); });
    showRows(need("CardScrollView"), std::move(heroes), [this] {
        auto card = create<ChoiceView>(m_args.troops);
        card->setSelectHandler([this](int heroId) {
            // Ignores further taps while the dialog is closing, so that the handler isn't called a
            // second time.
            if (isClosing()) return;
            if (m_args.selectHandler) m_args.selectHandler(heroId);
            close();
        });
        return card;
    });
}
