/*
 * Shows one line-up as a tab with a flag, a hero count and a row of portraits. init() picks a
 * layout by the tab's size and loads its nodes, which setTitle() and show() then look up by name,
 * so both need init() first. setTitle() sets the flag, the name and the lock; show() sets what
 * depends on the heroes and on whether the tab is selected, and can be repeated after each change.
 */
#include "LineUp/TeamTab.h"

#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "LineUp/LineUp.h"
#include "LineUp/TeamFlag.h"
#include "LineUp/TeamsPanel.h"
#include "platform/Layout.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"

TeamTab::TeamTab(int number, Size size) : m_number(number), m_ground(std::make_shared<ThemeBox>(Look::Card, size)) {
    setContentSize(size);
}

void TeamTab::init() {
    m_ground->setAnchorPoint({});
    addChild(m_ground);
    const Size size = getContentSize();
    // The width is tested first: 150 x 80 gets the small layout, 300 x 90 the low one and 300 x
    // 120 the normal one.
    const char* layout = size.width < 200 ? "TeamTabSmall" : size.height < 100 ? "TeamTabLow" : "TeamTab";
    Layout::loadInto(*this, std::string("MenuScene/NodeUI/") + layout);
    // Set again after loading, so that the tab has the size the caller asked for and not one from
    // the layout.
    setContentSize(size);
    setAnchorPoint({});
    setTitle("", "");
}

void TeamTab::setTitle(const std::string& mark, const std::string& name, bool isLocked) {
    need<TeamFlag>("flag").show(m_number, mark);
    // Optional, because a layout may have no `name` label.
    if (auto* label = find<Label>("name")) label->setString(name);
    need("lock").setVisible(isLocked);
    // The lock and the count take turns: exactly one of them is visible.
    need("num").setVisible(!isLocked);
}

void TeamTab::show(const std::vector<int64_t>& heroes, bool isCurrent) {
    const bool isFull = heroes.size() >= kLineUpSize;
    m_ground->setLook(isCurrent ? Look::SegmentLight : Look::Card);
    need("bar").setColor(isCurrent ? Palette::cinnabar2 : Palette::bronze1);
    auto& count = need<Label>("num");
    count.setString(countOf(heroes));
    // In the selected tab the colour tells full from not full. In the other tabs it also tells an
    // empty line-up from a partly filled one.
    count.setColorId(isCurrent ? (isFull ? "jade0" : "cinnabar1") : isFull ? "A7" : heroes.empty() ? "Gray" : "A2");
    if (auto* name = find<Label>("name")) name->setColorId(isCurrent ? "paperInk" : "A0");
    for (size_t i = 0; i < kLineUpSize; ++i) {
        Node& place = need("hero" + std::to_string(i + 1));
        // A uid without a hero gives null as well, so its place looks empty although countOf()
        // still counts it.
        const Hero* hero = i < heroes.size() ? HeroManager::instance().getHeroByUid(heroes[i]) : nullptr;
        place.need("gap").setVisible(!hero);
        auto& face = place.need<Sprite>("face");
        face.setVisible(hero != nullptr);
        if (!hero) continue;
        // The portrait is drawn larger and then scaled down, because the notches in its corners have a fixed size.
        const Size room = place.getContentSize();
        // Places up to 20 wide get a portrait without icon and person, which leaves the colour of
        // the quality.
        const bool hasFace = room.width > 20;
        face.setImage(
            hasFace ? hero->getIcon() : "",
            Theme::portrait(
                hasFace ? personOf(hero->getConfig(), hero->getQuality()) : Theme::Person{"", hero->getQuality()}, 72));
        face.setFixedSize(room);
    }
}
