/*
 * Shows a hero card with a soldier count, a bar and awakening marks. The setModel() overloads that
 * take an id or a Hero meet in showHero(); the one that takes Info has no Hero to read an
 * awakening from. Both ways call show() of the base class first and showState() second, and
 * showState() relies on that order. The tap handlers read the hero id at the time of the tap, so
 * they stay valid when the card gets another hero.
 */
#include "LineUp/StageHeroItemView.h"

#include <string>

#include "Hero/HeroManager.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Widgets.h"

namespace {

const Layout::NewElement lineUpHeroElement("LineUpHero", [](LayoutElement&) { return create<StageHeroItemView>(); });

// Ids of 0 or less stand for an empty place and give null without a lookup.
const Hero* heroOf(int heroId) { return heroId > 0 ? HeroManager::instance().getHero(heroId) : nullptr; }

// Full soldiers: both numbers are the hero's maximum, or 0 and 0 without a hero.
StageHeroItemView::Troops troopsOf(const Hero* hero) {
    const auto max = hero ? static_cast<int64_t>(hero->getAttr(AttrType::kMaxHp)) : 0;
    return {max, max};
}

}  // namespace

StageHeroItemView::StageHeroItemView(int heroId) : StageHeroItemView(heroId, troopsOf(heroOf(heroId))) {}

StageHeroItemView::StageHeroItemView(int heroId, Troops troops)
    : HeroCardNode("GameScene/NodeUI/LineUpHeroItem"), m_heroId(heroId), m_troops(troops) {}

void StageHeroItemView::init() {
    HeroCardNode::init();
    // m_heroId and m_troops carry the constructor's arguments to this call. Later setModel() calls
    // don't change them, so use getHeroId() for the hero on the card.
    setModel(m_heroId, m_troops);
}

void StageHeroItemView::setModel(int heroId) { setModel(heroOf(heroId)); }
void StageHeroItemView::setModel(const Hero* hero) { showHero(hero, troopsOf(hero)); }
void StageHeroItemView::setModel(int heroId, Troops troops) { showHero(heroOf(heroId), troops); }

void StageHeroItemView::setModel(const Info& hero, Troops troops) {
    show(hero);
    showState(nullptr, troops);
}

void StageHeroItemView::showHero(const Hero* hero, Troops troops) {
    show(hero);
    showState(hero, troops);
}

void StageHeroItemView::showState(const Hero* hero, Troops troops) {
    // getHeroId() already returns the new hero here, because show() has run before.
    for (const char* part : {"fight", "hpbar", "hp"}) need(part).setVisible(getHeroId() > 0);
    need<Label>("hp").setString(std::to_string(troops.hp) +
                                (troops.maxHp > 0 ? "/" + std::to_string(troops.maxHp) : ""));
    ViewUtil::shrinkToWidth(need("hp"), need("hpbar").getContentSize().width);
    // 300 of 1200 soldiers give 25 percent. Without a maximum the bar is full, which also avoids a
    // division by 0.
    need<ProgressBar>("hpbar").setPercent(
        troops.maxHp > 0 ? static_cast<float>(troops.hp) / static_cast<float>(troops.maxHp) * 100 : 100);
    Node& awakening = need("xingdian");
    awakening.setVisible(hero && hero->isAwaken());
    // Level 2 lights dian1 and dian2 and hides dian3. Without a hero the loop is skipped, and the
    // dots keep their state inside the hidden `xingdian`.
    for (int level = 1; hero && level <= 3; ++level)
        awakening.need("dian" + std::to_string(level)).setVisible(level <= hero->getAwakeLevel());
    showOrnament(hero && hero->isAwakeFull(), need("picture"), "JueXing5");
}

void StageHeroItemView::setCancelHandler(Handler handler) {
    need("cancel").setVisible(true);
    need("cancel").onTap([this, handler = std::move(handler)] { handler(getHeroId()); });
}

void StageHeroItemView::setSelectHandler(Handler handler) {
    onTap([this, handler = std::move(handler)] { handler(getHeroId()); });
}
