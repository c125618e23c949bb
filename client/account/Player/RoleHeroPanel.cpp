/*
 * Lists the heroes from its arguments in a panel fitted to their number; the constructor sorts
 * them before initNode builds the rows.
 */
#include "Player/RoleHeroPanel.h"

#include <algorithm>
#include <tuple>

#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"

REGISTER_DIALOG(RoleHeroPanel, "Player.RoleHeroPanel");

namespace {
struct RoleHeroView : HeroCardNode {
    void setModel(const Info& info) { show(info); }
};
}  // namespace

RoleHeroPanel::RoleHeroPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/RoleHeroList";
    // The negated quality puts high quality first, and equal qualities go by ascending id.
    std::ranges::sort(m_args.heroes, {}, [](const auto& hero) { return std::tuple(-hero.quality, hero.heroId); });
}

void RoleHeroPanel::initNode() {
    auto& list = need<ScrollView>("heroList");
    showRows<RoleHeroView>(list, m_args.heroes);
    fitToList(*m_csNode, list);
}
