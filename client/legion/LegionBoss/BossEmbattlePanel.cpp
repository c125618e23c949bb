/*
 * Lets the player confirm a line-up for a boss. The base class gets the permitted heroes,
 * getHeroSource() proposes the first of them, and getRefusal() objects to fewer than kLineUpSize.
 * onConfirm() hands the result to the caller's handler before closing.
 */
#include "LegionBoss/BossEmbattlePanel.h"

#include "Hero/HeroManager.h"
#include "Legion/FamilyManager.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(BossEmbattlePanel, "Family.BossEmbattlePanel");

namespace {
// An absent list stays absent, which is different from an empty one: it means there is no
// restriction.
std::optional<std::vector<int>> withoutDeputies(std::optional<std::vector<int>> heroes) {
    if (heroes) std::erase_if(*heroes, [](int id) { return HeroManager::instance().getHero(id)->isDeputy(); });
    return heroes;
}
}  // namespace

// The base class is initialised before m_args, so the heroes are copied out of `args` before it is
// moved from. m_args keeps the unfiltered list.
BossEmbattlePanel::BossEmbattlePanel(Args args)
    : TerrBattleHeroPanel({.heroList = withoutDeputies(args.stage.heroes)}), m_args(std::move(args)) {}

LineUp BossEmbattlePanel::getHeroSource() const {
    LineUp lineUp;
    for (const int heroId : getAllHeroList()) {
        if (lineUp.size() == kLineUpSize) break;
        // Places count from 1: the first hero gets key 1, the second key 2. With fewer heroes the
        // line-up is simply shorter.
        lineUp[static_cast<int>(lineUp.size()) + 1] = heroId;
    }
    return lineUp;
}

void BossEmbattlePanel::initBaseInfo() {
    showHead(Serialize::text("LineUp_familyBoss"), FamilyManager::instance().getMyFamilyName());
    need<Label>("bg3.lordtext").setString(Serialize::text("LegionTroops_legion"));
}

void BossEmbattlePanel::showHead(const std::string& caption, const std::string& lord) {
    const auto& [name, troops, heroes] = m_args.stage;
    need<Label>("bg3.tagettext").setString(caption);
    showTarget(name, lord);
    need("bg3.consume").setVisible(troops.has_value());
    need("bg3.cost").setVisible(troops.has_value());
    need<Label>("bg3.consume").setString(Serialize::text("LineUp_defence"));
    need<Label>("bg3.cost").setString(std::to_string(troops.value_or(0)));
}

std::string BossEmbattlePanel::getRefusal() const {
    return getLineUp().size() < kLineUpSize ? Serialize::text("LineUp_notSix") : "";
}

void BossEmbattlePanel::onConfirm() {
    if (m_args.battleHandler) m_args.battleHandler(getLineUp());
    close();
}
