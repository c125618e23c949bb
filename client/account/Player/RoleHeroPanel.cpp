#include "Player/RoleHeroPanel.h"

#include <algorithm>
#include <tuple>

#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"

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
    constexpr float kLeast = 240, kMost = 508;
    auto& list = need<ScrollView>("heroList");
    showRows<RoleHeroView>(list, m_args.heroes);
    ViewUtil::fitPanel(*m_csNode, list, kLeast, kMost);
}
