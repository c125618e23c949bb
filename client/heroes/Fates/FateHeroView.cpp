/*
 * Draws the conditions of a fate as a row of icons joined by lines. showAll() matches the number
 * of views to the number of conditions, then gives each view its condition through setModel() and
 * its line through join(). setModel() picks one of three ways to draw: hero, troop or item. A
 * condition's value below 0 means that what it asks for isn't there, and the icon is then covered
 * or its name grey.
 */
#include "Fates/FateHeroView.h"

#include <algorithm>

#include "Hero/Hero.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Pictures/ThemePeople.h"
#include "Util/Text.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"

void FateHeroView::init() {
    constexpr float kThread = 0.26f;  // scales the line to the gap between two icons
    View::init();
    Layout::loadInto(*this, "MenuScene/NodeUI/FatalismItem");
    need("thread").setScaleX(kThread);
    need("threadOff").setScaleX(kThread);
}

// Can be called again on the same row: surplus views go from the end, missing ones are added, and
// the rest get new models. The children of `row` must all be FateHeroViews, since they are cast
// without a check.
void FateHeroView::showAll(Node& row, const HeroFate& fate) {
    std::vector<FateCondition> conditions = fate.getAllConditionList();
    const auto isOwner = [&fate](const FateCondition& one) {
        return one.checkType(FateCondType::kHero) && one.getConfig().type_id == fate.getHeroId();
    };
    // Brings the owner to the front and keeps the others in their order, which a plain partition
    // wouldn't promise. It works on a local list, so the fate itself doesn't change.
    std::ranges::stable_partition(conditions, isOwner);
    while (row.getChildren().size() > conditions.size()) row.getChildren().back()->removeFromParent();
    bool wasThere = false;
    for (size_t i = 0; i < conditions.size(); ++i) {
        if (i == row.getChildren().size()) row.addChild(create<FateHeroView>());
        auto& view = static_cast<FateHeroView&>(*row.getChildren()[i]);
        const bool isThere = conditions[i].getValue() >= 0;
        view.setModel(conditions[i]);
        // A line is bright only if the icons at both its ends are there. For the values 3, 0, -1,
        // 2 the first line is bright and the other two are dim, as 0 still counts as there.
        view.join(i == 0, wasThere && isThere);
        wasThere = isThere;
    }
}

void FateHeroView::join(bool isFirst, bool isLit) {
    need("thread").setVisible(!isFirst && isLit);
    need("threadOff").setVisible(!isFirst && !isLit);
}

void FateHeroView::setModel(const FateCondition& condition) {
    const bool isHero = condition.checkType(FateCondType::kHero), isTroop = condition.checkType(FateCondType::kSoilder);
    const bool isThere = condition.getValue() >= 0;
    need("hero").setVisible(isHero);
    need("arms").setVisible(isTroop);
    need("item").setVisible(condition.isItemType());
    need("huihua").setVisible(!isThere);
    // Both are hidden first because only showHero() turns them on. A view that showed a hero
    // before would otherwise keep his stars or level on an item or a troop.
    need("stars").setVisible(false);
    need("level").setVisible(false);
    if (isHero)
        showHero(condition, isThere);
    else if (isTroop)
        showTroop(condition);
    else
        showItem(condition, isThere);
}

void FateHeroView::showHero(const FateCondition& condition, bool isThere) {
    const Hero* hero = condition.getHero();
    if (!hero) return;
    auto& picture = need<Sprite>("hero");
    const int quality = hero->getQuality();
    picture.setImage(hero->getIcon(), Theme::portrait(personOf(hero->getConfig(), quality), 58));
    need<Label>("name").setString(hero->getName());
    need<Label>("name").setColorId(isThere ? "Q" + std::to_string(quality) : "Gray");
    // A condition on the level shows the level, one on awakening shows neither, and any other
    // shows the stars.
    const int measure = condition.getConfig().arg_type;
    need("stars").setVisible(isThere && measure != FateHeroType::kLv && measure != FateHeroType::kAwakeLv);
    showStars(need("stars"), hero->getStarLv());
    need("level").setVisible(isThere && measure == FateHeroType::kLv);
    need<Label>("level").setString("Lv." + std::to_string(hero->getLevel()));
}

void FateHeroView::showItem(const FateCondition& condition, bool isThere) {
    // Binds the fields of the row by position, so the names here must follow their order in the
    // struct, and a field added there must be added here too.
    const auto& [id, type, itemId, measure, steps] = condition.getConfig();
    const int value = condition.getValue();
    auto& cell = need<ItemNode>("item");
    cell.initItem(itemId);
    // The value goes only to the property that the condition measures, and the others get 0: a
    // strengthening of 5 is passed as (5, 0), a level of 5 as (0, 5).
    if (isThere && type == FateCondType::kEquip)
        cell.setToEquip(measure == FateEquipType::kStrengthen ? value : 0, measure == FateEquipType::kLv ? value : 0);
    if (isThere && type == FateCondType::kFabao)
        cell.setToFabao(measure == FateFabaoType::kLv ? value : 0, measure == FateFabaoType::kRefineLv ? value : 0,
                        measure == FateFabaoType::kStarlv ? value : 0);
    auto& name = need<Label>("name");
    showItemName(name, itemId);
    // Comes after showItemName(), so that grey has the last word on the colour.
    if (!isThere) name.setColorId("Gray");
}

// Here a value of 0 already turns icon and name grey, unlike for heroes and items, where only a
// negative value does. Without a hero the name stays blank.
void FateHeroView::showTroop(const FateCondition& condition) {
    const int type = condition.getConfig().type_id;
    const Hero* hero = condition.getHero();
    const bool isAwakening = condition.getConfig().arg_type == FateSoilderType::kAwakeLv;
    need<Label>("arms.type").setString(Text::getChar(HeroUtil::SoilderTypeName(type), 1));
    need("arms").setGray(condition.getValue() <= 0);
    need<Label>("name").setString(!hero         ? ""
                                  : isAwakening ? hero->getAwakeSoilder(type).getName()
                                                : hero->getSoilder(type).getName());
    need<Label>("name").setColorId(condition.getValue() > 0 ? "A0" : "Gray");
}
