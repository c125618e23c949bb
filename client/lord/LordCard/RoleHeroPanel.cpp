/*
 * Shows a list of heroes as cards, best quality first and then by hero id. The constructor sorts
 * its own copy of the arguments, and initNode fits the dialog's height to the number of rows
 * before it fills the list.
 */
#include "LordCard/RoleHeroPanel.h"

#include <algorithm>
#include <tuple>

#include "UI/ShowRows.h"

REGISTER_DIALOG(RoleHeroPanel, "Player.RoleHeroPanel");

namespace {
struct RoleHeroView : HeroCardNode {
    void setModel(const Info& info) { show(info); }
};
}  // namespace

RoleHeroPanel::RoleHeroPanel(Args args) : m_args(std::move(args)) {
    fileName = "MenuScene/NodeUI/RoleHeroList";
    std::ranges::sort(m_args.heroes, {}, [](const auto& hero) { return std::tuple(-hero.quality, hero.heroId); });
}

void RoleHeroPanel::initNode() {
    constexpr size_t kColumns = 6;
    constexpr float kAround = 96, kRow = 134;
    // Rounds up: 13 heroes need (13 + 5) / 6 = 3 rows. The height is then 96 + 3 * 134 = 498, but
    // at most that of the layout. An empty list keeps the layout's height.
    const size_t rows = (m_args.heroes.size() + kColumns - 1) / kColumns;
    const Size max = m_csNode->getContentSize();
    if (rows > 0)
        m_csNode->setContentSize({max.width, std::min(max.height, kAround + kRow * static_cast<float>(rows))});
    showRows<RoleHeroView>(need("heroList"), m_args.heroes);
}
