/*
 * Keeps a dialog on one beast of getPages() and redraws it when the page, the beasts or the items
 * in the depot change. Arrows, observer calls and initNode() all lead to refresh(), which draws
 * the common part and hands the rest to the derived class through show().
 */
#include "Beasts/BeastPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Beasts/BeastLeaf.h"
#include "Figures/SkillCell.h"
#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"

void BeastPanel::initNode() {
    need("jiantou1").onTap([this] { turn(-1); });
    need("jiantou2").onTap([this] { turn(1); });
    if (Node* skill = find("about.jineng.info")) {
        skill->onTap([this] {
            // The beast is looked up at the tap, so the handler follows the page.
            if (const GameBeast* beast = getBeast())
                g_scene->openDialog("GodBeast.MythicalAnimalsSkillPanel", {{"beastId", beast->getId()}});
        });
    }
    observe(GodBeastManager::instance());
    observe(DepotManager::instance());
    refresh();
}

int BeastPanel::getNeighbour(int step) const {
    // One copy of the list serves both the search and the index. With pages 11, 12, 13 and m_page
    // 12, step 1 gives place 2 and so 13; from 13 it gives place 3, past the end, and so 0. No
    // page may therefore have the id 0.
    const std::vector<int> pages = getPages();
    const auto place = std::ranges::find(pages, m_page) - pages.begin() + step;
    const bool exists = place >= 0 && place < static_cast<std::ptrdiff_t>(pages.size());
    return exists ? pages[static_cast<size_t>(place)] : 0;
}

void BeastPanel::turn(int step) {
    const int page = getNeighbour(step);
    if (page == 0) return;
    m_page = page;
    refresh();
}

void BeastPanel::refresh() {
    const GameBeast* beast = getBeast();
    if (!beast) return;
    need<BeastLeaf>("leaf").show(beast);
    showStars(need("stars"), beast->getStarLv());
    need("jiantou1").setVisible(getNeighbour(-1) > 0);
    need("jiantou2").setVisible(getNeighbour(1) > 0);
    show(*beast);
}

// `level` goes only into the label, so the caller must make `attributes` for the same level; the
// skill and the stars are the beast's own.
void BeastPanel::showAbout(const GameBeast& beast, int level, const std::vector<std::string>& attributes) {
    const Node& about = need("about");
    about.need<Label>("shuxing.level").setString(Serialize::format("GodBeast_levelMark", level));
    resetTexts(about.need("shuxing"), attributes);
    if (const GameBeastStar* star = beast.getStar()) {
        const auto [name, description] = star->getSkillDes();
        about.need<SkillCell>("jineng.icon").show(name, beast.getQuality(), star->getSkillIcon());
        about.need<Label>("jineng.name").setString(name);
        about.need<Label>("jineng.desc").setRichText("<New3>" + description);
    }
    showStars(about.need("texing"), beast.getStarLv());
    about.need<Label>("texing.text").setRichText(beast.getCustomDescs());
    about.need<Label>("jianjie").setString(beast.getDesc());
}
