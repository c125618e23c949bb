/*
 * Fills one card of the hero list from the Hero that HeroManager holds under m_heroId. setModel()
 * stores the id and draws the whole card; changes of the hero, his deputies or the heroes' states
 * draw it again. Changes in the bag, of the saint, or of the lord's level and reserve of
 * experience only test the arrow again. The card keeps the id and not a pointer, so every update
 * looks the hero up and does nothing if there is none.
 */
#include "Hero/HeroItemView.h"

#include <algorithm>

#include "Equip/EquipManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroSteps.h"
#include "Item/ItemUtil.h"
#include "Pictures/ThemeItems.h"
#include "Registry.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "shared/lord/PlayerAttr.h"
#include "shared/war/CityConfig.h"

REGISTER_VIEW(HeroItemView, "Hero.HeroItemView");

HeroItemView::HeroItemView(std::function<void(int)> onSelect) : m_onSelect(std::move(onSelect)) {
    fileName = "GameScene/NodeUI/HeroListItem";
}

void HeroItemView::onEnter() {
    NodeView::onEnter();
    observe(HeroManager::instance());
    observe(DepotManager::instance());
    listen(saint_change, &HeroItemView::followSteps);  // other heroes may be the strongest now
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        if (change.attrId == PlayerAttr::reserveExp || change.attrId == PlayerAttr::level) followSteps();
    });
}

void HeroItemView::initNode() {
    // m_heroId is read at the moment of the tap, so after another setModel() the tap reports the
    // new hero.
    need("bg").onTap([this] {
        if (m_onSelect) m_onSelect(m_heroId);
    });
}

void HeroItemView::setModel(int heroId) {
    m_heroId = heroId;
    refresh();
}

void HeroItemView::refresh() {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    if (!hero) return;
    showHeroCard(*this, *hero);
    showPlace(*hero);
    showEquipment(*hero);
    showNextStep(*hero);
}

void HeroItemView::showNextStep(const Hero& hero) {
    // Being a deputy rules out only the star step here; wearsDot() is asked for every hero.
    const bool canRise = !hero.isDeputy() && HeroSteps::canTake(hero, HeroStep::kStar);
    need("up").setVisible(canRise || HeroSteps::wearsDot(hero));
}

void HeroItemView::followSteps() {
    if (const Hero* hero = HeroManager::instance().getHero(m_heroId)) showNextStep(*hero);
}

// Shows the hero's state, the city in which he is, and the name of the group (军团) that a primary hero forms with his
// deputies.
void HeroItemView::showPlace(const Hero& hero) {
    // The states count from 1, so index 0 is a filler: kInFree (1) gives New3 and kFighting (4)
    // gives New11.
    constexpr const char* kColors[] = {"", "New3", "A6", "A2", "New11"};  // by HeroState
    auto& state = need<Label>("state");
    const auto& isOnPatrol = HeroManager::instance().answers().isOnPatrol;
    // The order matters: a deputy is shown as a deputy whatever his state, and a patrol is shown
    // only for a hero who is otherwise free. isOnPatrol can be empty, so it is tested before the
    // call.
    if (hero.isDeputy()) {
        state.setString(Serialize::text("List_deputy"));
        state.setColorId("New3");
    } else if (hero.getState() == HeroState::kInFree && isOnPatrol && isOnPatrol(hero.getId())) {
        state.setString(Serialize::text("Patrol_away"));
        state.setColorId("A6");
    } else {
        state.setString(HeroUtil::HeroStateDesp(hero.getState()));
        state.setColorId(kColors[static_cast<int>(hero.getState())]);
    }

    constexpr float kRoom = 84;
    const std::string legion = hero.getLegionName();
    auto& corps = need<Label>("corps");
    corps.setVisible(!legion.empty());
    corps.setString(legion);
    // Squeezes a long name into the room, so it must follow setString(), which sets the width. A
    // width of 120 gives 84 / 120 = 0.7, and a width of 60 stays at 1. The inner max() prevents a
    // division by zero for an empty name.
    corps.setScaleX(std::min(1.f, kRoom / std::max(1.f, corps.getContentSize().width)));

    const auto city = CityConfig::find(hero.getCityId());
    for (const char* part : {"city", "citybg"}) need(part).setVisible(city != nullptr);
    if (!city) return;
    need<Label>("city").setString(city->name);
    // The background follows the height of the name, so the text must be set first: a name 60 high
    // gets a background 68 high.
    need("citybg").setContentSize({20, need("city").getContentSize().height + 8});
    need("citybg").setPlacement({.right = 11, .top = -2});
}

void HeroItemView::showEquipment(const Hero& hero) {
    constexpr const char* kSlots[] = {"weaponslot", "clothesslot", "horseslot"};
    Node& strip = need("equipment");
    strip.setVisible(HeroManager::instance().isShowEquip());
    if (!strip.isVisible()) return;
    // Positions count from 1, but kSlots from 0.
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        const Node& slot = strip.need(kSlots[pos - 1]);
        const Equip* equip = EquipManager::instance().getEquip(hero.getEquipUid(pos));
        for (const char* part : {"bg", "level"}) slot.need(part).setVisible(equip != nullptr);
        if (!equip) continue;
        // The last character of the name says what the item is.
        const std::string& name = ItemUtil::getName(equip->getEquipId());
        // getChar() counts characters from 1, so the length of the name is the position of its
        // last character.
        slot.need<Sprite>("bg").setTexture(
            Theme::equipmentChip(Text::getChar(name, Text::utf8Len(name)), ItemUtil::getQuality(equip->getEquipId())));
        slot.need<Label>("level").setString(std::to_string(equip->getStrengthLv()));  // "+10" is too wide
    }
}

void HeroItemView::onValuesChanged(int heroId) {
    const Hero* hero = HeroManager::instance().getHero(m_heroId);
    // A primary hero gets a share of his deputies' values, so his card must follow theirs too.
    if (hero && (heroId == m_heroId || hero->hasDeputy(heroId))) refresh();
}
