/*
 * Helpers that turn hero data into texts, pictures and node states for several panels. Texts for
 * attributes come from getAttrStr(), whether they end up in a scroll list, in fixed lines or in a
 * tip about a gain. Pictures get an image path together with art drawn by Theme for the hero's
 * person and quality. Some helpers skip nodes that a layout doesn't have, others require them.
 */
#include "Hero/HeroDisplay.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Elements/Rows.h"
#include "Hero/Hero.h"
#include "Item/ItemNode.h"
#include "Item/ItemUtil.h"
#include "Match/MatchTier.h"
#include "Pictures/ThemeItems.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "shared/battle/AttrInfo.h"
#include "shared/heroes/HeroTables.h"

std::string getHeroIcon(int portrait) { return "Hero/" + std::to_string(portrait) + ".png"; }

// Falls back to the normal icon for heroes without a red picture.
std::string getRedHeroIcon(int heroId) {
    const std::string red = "Hero/" + std::to_string(heroId) + "_red.png";
    return Files::exists(red) ? red : getHeroIcon(heroId);
}

std::string getSkillIcon(int icon) { return "Icons/Skill/" + std::to_string(icon) + ".png"; }

// Percentages are stored as fractions: 0.2 becomes "+20.00%" if exact, otherwise "+20%". Other
// attributes are whole numbers in both cases.
AttrText getAttrStr(int attrId, double amount, bool isExact) {
    const std::string name = getAttrName(attrId);
    if (!isPercentAttr(attrId)) return {name, fmt::format("{:+}", Number::ceilOrFloor(amount, false))};
    if (isExact) return {name, fmt::format("{:+.2f}%", amount * 100)};
    return {name, fmt::format("{:+}%", Number::round(amount * 100))};
}

std::string getFetterStr(int fetterId, const char* nameColor) {
    const auto write = [nameColor](const auto& bond) {
        return Serialize::format("Hero_fetter", nameColor, bond.name, bond.desc);
    };
    // An id is looked up among the normal bonds first, so a red bond with the same id would not be
    // reached.
    if (const auto bond = FetterConfig::find(fetterId)) return write(*bond);
    const auto redBond = RedFetterConfig::find(fetterId);
    return redBond ? write(*redBond) : "";
}

int turnToHero(const Node& panel, const std::vector<int>& list, int heroId, int step) {
    // `place` is the position after the step. In the list 5, 8, 9, one step from 8 leads to 9 at
    // place 2, where "zuo" is visible and "you" is hidden.
    const auto count = std::ssize(list), place = std::ranges::find(list, heroId) - list.begin() + step;
    const bool isThere = place >= 0 && place < count;
    // A step beyond either end changes neither the hero nor the arrows. Step 0 passes, so a panel
    // can use it to set the arrows when it opens.
    if (step != 0 && !isThere) return heroId;
    panel.need("zuo").setVisible(isThere && place > 0);
    panel.need("you").setVisible(place + 1 < count);
    return isThere ? list[static_cast<size_t>(place)] : heroId;
}

std::string getOpenStr(int day, int tier) {
    return Serialize::format("HeroMain_lockDay", day, MatchTier::nameOf(tier));
}

namespace {
struct AttrLine {
    int attrId;
    double amount;
    std::string color;
};
class AttrRow : public Fact {
public:
    explicit AttrRow(float width) { setContentSize({width, 28}); }
    void setModel(const AttrLine& line) {
        const AttrText text = getAttrStr(line.attrId, line.amount, true);
        need<Label>("caption").setString(text.name);
        setValue(text.value);
        setValueColor(line.color);
    }
};
}  // namespace

void showAttributes(Node& scrollView, const AttributeMap& attributes, const std::string& color) {
    std::vector<AttrLine> lines;
    for (const auto& [attrId, amount] : attributes) lines.push_back({attrId, amount, color});
    constexpr float kBar = 16;  // room for the scroll bar
    // The cast is to a reference, so a node that isn't a ScrollView throws std::bad_cast.
    const auto& list = dynamic_cast<const ScrollView&>(scrollView);
    const auto columns = static_cast<float>(list.getColumns());
    // There is one gap fewer than there are columns, so one is added before the division. With
    // width 416, gap 10 and 2 columns a row gets (416 - 16 + 10) / 2 - 10 = 195, and 195 + 10 +
    // 195 fills the 400 beside the bar.
    const float width = (list.getContentSize().width - kBar + list.getGap().width) / columns - list.getGap().width;
    showRows(scrollView, std::move(lines), [width] { return create<AttrRow>(width); });
}

void showAttributeLines(Node& column, const std::vector<AttrText>& texts) {
    for (size_t i = 0;; ++i) {
        // The first missing number ends the loop, so the nodes must be numbered from property1
        // without a break. Lines without a text are hidden, and texts without a line are dropped.
        auto* line = column.find<Fact>("property" + std::to_string(i + 1));
        if (!line) return;
        line->setVisible(i < texts.size());
        if (i >= texts.size()) continue;
        line->need<Label>("caption").setString(texts[i].name);
        line->setValue(texts[i].value);
    }
}

void showGains(const AttributeMap& before, const AttributeMap& now) {
    for (const auto& [attrId, value] : now) {
        // Lists show whole numbers, except for percentages. An increase that isn't visible there would appear as a gain
        // of 0.
        const auto shown = [isPercent = isPercentAttr(attrId)](double amount) {
            return isPercent ? amount : static_cast<double>(Number::ceilOrFloor(amount, false));
        };
        // Both values are rounded before the subtraction, so the tip agrees with the lists. If
        // they showed 10 and now show 11, the gain is 1, even if the attribute grew by only 0.2.
        const double gain = shown(value) - shown(valueIn(before, attrId));
        if (gain <= 0) continue;
        const AttrText text = getAttrStr(attrId, gain, true);
        g_scene->showMoneyTips(text.name + " " + text.value, "A7");
    }
}

void showStars(const Node& parent, int stars) {
    for (int star = 1; star <= HeroUtil::kMaxStarLv; ++star)
        parent.need("star" + std::to_string(star)).setVisible(star <= stars);
}

void showHeroItem(ItemNode& cell, const Hero& hero) {
    cell.initHero(hero.getId(), hero.getLevel(), hero.getStarLv(), hero.getQuality());
}

void showHeroPortrait(Sprite& icon, int heroId, int quality) {
    const auto hero = HeroConfig::find(heroId);
    // The art is made for the current width of the icon, so the icon needs its size before this
    // call. An unknown hero gets the image path without any art.
    icon.setImage(getHeroIcon(heroId),
                  hero ? Theme::portrait(personOf(*hero, quality), icon.getContentSize().width) : nullptr);
}

void showHeroCell(Sprite& icon, Sprite& frame, const HeroConfig& row, int quality) {
    const Theme::Person hero = personOf(row, quality);
    icon.setImage(ItemUtil::getIconImage(row.id), Theme::heroFace(hero, true));
    // The frame uses the quality of the person and not the argument, so it matches the face.
    frame.setImage(ItemUtil::getQualityImage(row.id, nullptr, hero.quality), Theme::itemFrame(hero.quality));
}

void showHeroPicture(Sprite& picture, const HeroConfig& row, int quality, bool hasRows) {
    constexpr float kWidestSmall = 150;
    const Size size = picture.getContentSize();
    const Theme::Person hero = personOf(row, quality);
    // A sprite exactly 150 wide still gets the small card. `hasRows` has no effect on the large
    // one.
    picture.setImage("HeroCard/" + std::to_string(row.card) + ".png",
                     size.width > kWidestSmall ? Theme::heroCard(hero, size) : Theme::smallCard(hero, size, hasRows));
}

void introduceHeroOnTap(Node& node, int heroId) {
    node.onTap([heroId] { g_scene->openDialog("Recruit.RecruitHeroPanel", {{"heroId", heroId}}); });
}

// Serves layouts with different parts: what a card lacks at the top level is skipped. A card with
// "star1" must have all the stars, though, and "xingdian" must contain the three lights, because
// these are looked up with need().
void showHeroCard(Node& card, const Hero& hero) {
    if (auto* picture = card.find<Sprite>("icon"))
        showHeroPicture(*picture, hero.getConfig(), hero.getQuality(), card.find("corps") != nullptr);
    if (auto* level = card.find<Label>("level")) level->setString(std::to_string(hero.getLevel()));
    if (auto* power = card.find<Label>("text")) power->setString(std::to_string(hero.getFightPower()));
    if (card.find("star1")) showStars(card, hero.getStarLv());
    if (Node* stages = card.find("xingdian")) {
        stages->setVisible(hero.isAwaken());
        for (int i = 1; i <= 3; ++i)
            stages->need("light.dian" + std::to_string(i)).setVisible(i <= hero.getAwakeLevel());
        // Called with false too, for heroes whose awakening isn't complete.
        showOrnament(hero.isAwaken() && hero.isAwakeFull(), card, "JueXing5");
    }
}

// Puts one effect on each row, from the anchor downwards, and at least `leastRows` of them. With 1
// row, a minimum of 3 and spacing 30 they stand at 0, -30 and -60. If `rows` is 0, the minimum
// doesn't apply and the anchor keeps its children.
void createAttrEffect(Node* anchor, int rows, float spacing, int leastRows) {
    if (!anchor || rows <= 0) return;
    // Removes the effects of an earlier call, which would otherwise pile up.
    anchor->removeAllChildren();
    for (int row = 0; row < std::max(rows, leastRows); ++row) {
        const auto effect = createEffect("ShuXing");
        effect->setPosition(0, -spacing * static_cast<float>(row));
        anchor->addChild(effect);
    }
}
