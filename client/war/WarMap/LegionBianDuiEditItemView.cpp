/*
 * Draws a hero cell of the formation editor and lays marks over it: a shade, a tick, a weariness
 * count, a formation badge and the fight power. The marks are built once in init(), so that must
 * run before setModel(), which asks the getMarks hook about the hero and then only shows, hides
 * and fills them. A tap goes to the select hook, and the owner of the cell decides what it means.
 */
#include "WarMap/LegionBianDuiEditItemView.h"

#include "Elements/Marks.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Palette.h"

void LegionBianDuiEditItemView::init() {
    constexpr float kRim = 4;
    ItemNode::init();
    const Size size = getContentSize();
    m_shade = std::make_shared<ColorLayer>(Palette::ink);
    // Leaves a rim of 4 on each side: a cell 100 wide gets a shade 92 wide, starting at 4.
    m_shade->setContentSize({size.width - 2 * kRim, size.height - 2 * kRim});
    m_shade->setAnchorPoint({0, 0});
    m_shade->setPosition(kRim, kRim);
    m_tick = std::make_shared<Art>(Art::Picture{.name = "tick", .scale = 1.3f});
    m_tick->setPosition(size.width - 6, size.height - 6);
    m_weary = std::make_shared<Art>("weary");
    m_weary->setPosition(8, 8);
    m_wearyCount = std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 17});
    m_wearyCount->setPosition(m_weary->getContentSize().width / 2, m_weary->getContentSize().height / 2);
    // The number is a child of the weariness mark, so it is hidden together with it.
    m_weary->addChild(m_wearyCount);
    m_power = std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 18, .color = "gold"});
    m_power->setName("power");
    m_power->setPosition(size.width / 2, -12);
    addChild(m_power);
    m_team = std::make_shared<TextBadge>(TextBadge::Kind::Medal);
    m_team->setContentSize({24, 24});
    m_team->setPosition(10, size.height - 10);
    // The casts give each element the type shared_ptr<Node>; a braced list of different pointer
    // types wouldn't compile here.
    for (const auto& mark : {std::static_pointer_cast<Node>(m_shade), m_tick, m_weary, std::shared_ptr<Node>(m_team)})
        addChild(mark);
    onTap([this] {
        if (getItemId() > 0) m_hooks.select(getItemId());
    });
}

void LegionBianDuiEditItemView::setModel(int heroId) {
    constexpr float kHere = 0.42f * 255, kElsewhere = 0.64f * 255;
    const Hero* hero = heroId > 0 ? HeroManager::instance().getHero(heroId) : nullptr;
    setVisible(hero != nullptr);
    // An empty slot or an unknown hero ends here with item id 0, so taps are ignored. The getMarks
    // hook is therefore called only with ids of heroes that exist, and hooks may rely on that.
    if (!hero) return initItem(0);
    showHeroItem(*this, *hero);
    const Marks marks = m_hooks.getMarks(heroId);
    m_shade->setVisible(marks.isInTeam);
    // A hero of the formation being edited gets the lighter shade and a tick; a hero of another
    // formation gets the darker shade alone.
    m_shade->setOpacity(marks.isInThisTeam ? kHere : kElsewhere);
    m_tick->setVisible(marks.isInThisTeam);
    m_team->setVisible(marks.team > 0);
    m_team->setString(std::to_string(marks.team));
    m_weary->setVisible(marks.weary > 0);
    m_wearyCount->setString(std::to_string(marks.weary));
    m_power->setString(marks.power > 0 ? std::to_string(marks.power) : "");
}
