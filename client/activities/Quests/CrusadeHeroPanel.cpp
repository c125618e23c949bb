/*
 * Lets the player fill the places of a crusade with suitable heroes and sends the request.
 * initNode() rates the heroes once; after that m_chosenHeroes alone records the choice. A tap on a
 * row or on a slot's "cha" button changes this vector and calls refresh(), which derives the
 * marks, slots and button from it.
 */
#include "Quests/CrusadeHeroPanel.h"

#include <algorithm>

#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Quests/DailyAchieveManager.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrInfo.h"

REGISTER_DIALOG(CrusadeHeroPanel, "Achieve.CrusadeHeroPanel");

// ---------------------------------------------------------------- heroes

void CrusadeHeroItemView::initNode() {
    need<ItemNode>("hero").setTouchEnable(false);
    need("touch").onTap([this] {
        // The first matching reason wins: a hero who is both too weak and busy gets the tip for
        // being too weak.
        const char* refusal = !m_info.isEnough  ? "achieve_CrusadeHero_2"
                              : m_info.isBusy   ? "achieve_CrusadeHero_3"
                              : m_info.isChosen ? "achieve_CrusadeHero_1"
                                                : nullptr;
        if (refusal)
            g_scene->showTipByKey(refusal);
        else
            m_choose(m_info);
    });
}

void CrusadeHeroItemView::setModel(const Info& info) {
    m_info = info;
    auto& cell = need<ItemNode>("hero");
    if (const Hero* hero = HeroManager::instance().getHero(info.heroId)) showHeroItem(cell, *hero);
    cell.setSelected(info.isChosen);
    need("zhezhao").setVisible(!info.isEnough || info.isBusy);
    need("biaoqian").setVisible(info.isBusy);
    need("gou").setVisible(info.isChosen);
    need<Label>("value").setRichText((info.isEnough ? "" : "<New11>") + info.attribute + " " +
                                     std::to_string(info.value));
}

// ---------------------------------------------------------------- the panel

void CrusadeHeroPanel::initNode() {
    need("button").onTap([this] { sendOut(); });
    const DailyAchieveManager& crusades = DailyAchieveManager::instance();
    const auto row = CrusadeConfig::find(m_args.crusadeId);
    // Without a row m_needed stays 0, and sendOut() then refuses.
    if (!row) return;
    m_needed = static_cast<size_t>(row->heronum);
    const std::string attribute = getAttrName(row->attribute);
    need<Label>("miaoshu").setString(row->story);
    need<Label>("yaoqiu").setString(Serialize::format("achieve_CrusadeTab_3", attribute, row->value));
    const auto busy = crusades.getBusyHeroes();
    for (const Hero* hero : HeroManager::instance().getAllHeroGotWithSort()) {
        // Truncated before the comparison, so that the number shown is the number judged: 99.9 is
        // shown as 99 and fails a requirement of 100.
        const int value = static_cast<int>(hero->getAttr(row->attribute));
        m_heroes.push_back({.heroId = hero->getId(),
                            .value = value,
                            .attribute = attribute,
                            .isEnough = value >= row->value,
                            .isBusy = busy.contains(hero->getId())});
    }
    // Stable, so heroes of equal value keep the order of getAllHeroGotWithSort().
    std::ranges::stable_sort(m_heroes, std::greater(), &CrusadeHeroItemView::Info::value);
    // The slots are numbered from 1, and the loop ends at the first number that the layout lacks.
    // Slots beyond m_needed are hidden.
    for (size_t place = 1; Node* slot = find("herobg" + std::to_string(place)); ++place) {
        slot->setVisible(place <= m_needed);
        slot->need<ItemNode>("hero").setTouchEnable(false);
        slot->need("cha").addTouchArea(*slot);
        slot->need("cha").onTap([this, place] {
            if (place > m_chosenHeroes.size()) return;  // the player can touch two buttons at once
            // Places count from 1 and the vector from 0: place 2 erases index 1, and the heroes
            // behind it move up one slot.
            m_chosenHeroes.erase(m_chosenHeroes.begin() + static_cast<std::ptrdiff_t>(place) - 1);
            refresh();
        });
    }
    refresh();
}

void CrusadeHeroPanel::choose(const CrusadeHeroItemView::Info& hero) {
    if (m_chosenHeroes.size() >= m_needed) {
        g_scene->showTipByKey("achieve_CrusadeTab_2");
        return;
    }
    // Can't add a hero twice, because the row refuses the tap once refresh() has marked him as
    // chosen.
    m_chosenHeroes.push_back(hero.heroId);
    refresh();
}

void CrusadeHeroPanel::refresh() {
    for (auto& hero : m_heroes) hero.isChosen = std::ranges::count(m_chosenHeroes, hero.heroId) > 0;
    showRows<CrusadeHeroItemView>(need("scrollView"), m_heroes, [this](const auto& hero) { choose(hero); });
    // The layout must have at least m_needed slots, as this loop requires each of them by name.
    for (size_t place = 1; place <= m_needed; ++place) {
        Node& slot = need("herobg" + std::to_string(place));
        const bool isTaken = place <= m_chosenHeroes.size();
        slot.need("hero").setVisible(isTaken);
        slot.need("cha").setVisible(isTaken);
        if (isTaken) slot.need<ItemNode>("hero").initItem(m_chosenHeroes[place - 1]);
    }
    // Changes the look by the same count that sendOut() tests. A tap with too few heroes is
    // answered there with a tip.
    need<Button>("button").setEnabledLook(m_chosenHeroes.size() == m_needed);
}

void CrusadeHeroPanel::sendOut() {
    // The test for 0 matters when the crusade has no row: zero chosen would equal zero needed, and
    // an empty request would go out.
    if (m_chosenHeroes.size() != m_needed || m_needed == 0) {
        g_scene->showTipByKey("achieve_CrusadeHero_4");
        return;
    }
    DailyAchieveManager::instance().onGetCrusadeTaskRequest(m_args.crusadeId, m_chosenHeroes);
    close();
}
