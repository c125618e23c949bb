/*
 * Fills the display above a troop from the model, which it only reads. init() loads the layout,
 * scales and mirrors it once, and then calls the same functions that later update the soldiers and
 * the anger. Positions that are set after arrange() must therefore include m_scale and the side
 * themselves.
 */
#include "Battle/TroopsInfo.h"

#include <algorithm>
#include <cmath>

#include "Battle/BattlePerformer.h"
#include "Pictures/ThemeFlags.h"
#include "platform/Layout.h"
#include "platform/Sprite.h"
#include "platform/Utf8.h"
#include "platform/Widgets.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/BeastTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

namespace {

constexpr int kPips = 4;

// Scales the layout. Texts get a different font size instead, because scaled texts are blurred.
void arrange(Node& parent, float scale, bool isMirrored) {
    // For a mirrored layout with scale 0.5, a child at x = 40 moves to x = -20.
    for (const auto& child : parent.getChildren()) {
        const float side = isMirrored ? -1 : 1;
        child->setPosition(child->getPositionX() * scale * side, child->getPositionY() * scale);
        if (auto* label = dynamic_cast<Label*>(child.get())) {
            Label::Style style = label->getStyle();
            style.size *= scale;
            style.lineHeight *= scale;
            style.outline *= scale;
            label->setStyle(style);
        } else if (child->getContentSize() == Size{}) {
            // A node without a size is a group. Only its position and its children are scaled;
            // scaling the group itself too would shrink the children twice.
            arrange(*child, scale, isMirrored);
            continue;
        } else {
            child->setScale(scale);
        }
        const Vec anchor = child->getAnchorPoint();
        // A left-aligned child (anchor 0) becomes right-aligned (anchor 1), so it extends to the
        // other side.
        if (isMirrored) child->setAnchorPoint({1 - anchor.x, anchor.y});
    }
}

// Ids that aren't heroes use the skill of the beasts. Without a skill the cost is 0, which hides
// all pips.
int angerCostOf(int heroId) {
    constexpr int kBeastSkill = 1002;  // row of SkillConfig
    const auto hero = HeroConfig::find(heroId);
    const auto skill = SkillConfig::find(hero ? hero->skill_id : kBeastSkill);
    return skill ? skill->anger_cost : 0;
}

}  // namespace

void TroopsInfo::init() {
    Layout::loadInto(*this, "GameScene/NodeUI/HeroItem");
    arrange(*this, m_scale, m_troops.isEnemy());
    auto& bar = need<ProgressBar>("hpbar");
    bar.setMirrored(m_troops.isEnemy());
    if (m_troops.getSoilderId() == SoilderType::kSapperCar) {
        constexpr float kShorter = 30;
        bar.setContentSize({bar.getContentSize().width - kShorter, bar.getContentSize().height});
        // Half of the lost width, so that a bar anchored at its middle keeps one end in place: the
        // left one for attackers, the right one for enemies. With scale 0.8 it moves by 12.
        bar.setPositionX(bar.getPositionX() + (m_troops.isEnemy() ? kShorter : -kShorter) / 2 * m_scale);
    }
    bar.setKind(m_troops.isEnemy() ? ProgressBar::Kind::Life : ProgressBar::Kind::Jade);
    showName();
    refresh(true);
    refreshAnger();
}

// The name is vertical, and the length of the flag depends on the length of the name.
void TroopsInfo::showName() {
    const auto hero = HeroConfig::find(m_troops.getHeroId());
    const auto beast = hero ? nullptr : MythicalAnimalsAttributeConfig::find(m_troops.getHeroId());
    const std::string name = hero ? hero->name : beast ? beast->name : "";
    std::string column;
    int letters = 0;
    // Utf8::next() returns the index after the character at i, so a character of several bytes
    // isn't split. "ab" becomes "a", a line break and "b", with letters = 2.
    for (size_t i = 0; i < name.size(); ++letters) {
        const size_t end = Utf8::next(name, i);
        column += (i > 0 ? "\n" : "") + name.substr(i, end - i);
        i = end;
    }
    auto& label = need<Label>("heroname");
    label.setColorId("QQ" + std::to_string(m_troops.getHeroQuality()));
    label.setString(column);
    // The flag and the name begin at a fixed height, so that a longer name only extends downwards.
    auto& flag = need<Sprite>("flag");
    const auto texture =
        Theme::troopFlag(letters, hero ? static_cast<Theme::Country>(hero->country) : Theme::Country::None, m_scale);
    constexpr float kTop = 133, kCloth = 117;
    flag.setTexture(texture);
    flag.setFlippedX(m_troops.isEnemy());
    // The texture is already made for m_scale, so the scale from arrange() must not apply again.
    flag.setScale(1);
    // With scale 1 and a texture 100 high, the middle is at 83 and the top at 133. The label's
    // height is likewise known only after setString().
    flag.setPositionY(kTop * m_scale - texture->size().height / 2);
    label.setPositionY((kCloth * m_scale) - label.getContentSize().height / 2);
}

void TroopsInfo::refresh(bool isInit) {
    const double hp = m_troops.getAttr(AttrType::kHp), max = m_troops.getAttr(AttrType::kMaxHp);
    // A maximum of 0 gives an empty bar instead of a division by zero, and negative hit points
    // count as 0.
    const float percent = max > 0 ? static_cast<float>(std::max(0.0, hp / max * 100)) : 0;
    auto& bar = need<ProgressBar>("hpbar");
    if (isInit)
        bar.setPercent(percent);
    else
        bar.runTo(percent);
    need<Label>("hp").setString(std::to_string(static_cast<int64_t>(std::floor(std::max(0.0, hp)))));
}

// Shows one background per point of the cost, up to kPips, and lights as many as the anger fills.
// With cost 2 and anger 3, two pips are lit and "X3" stands beside the second.
void TroopsInfo::refreshAnger() {
    const int cost = angerCostOf(m_troops.getHeroId()),
              anger = static_cast<int>(m_troops.getAttr(AttrType::kAngerValue));
    Node* last = nullptr;
    for (int i = 1; i <= kPips; ++i) {
        Node& pip = need("energlist.energ" + std::to_string(i));
        pip.setVisible(anger >= i && cost >= i);
        need("energlist.energbg" + std::to_string(i)).setVisible(cost >= i);
        if (pip.isVisible()) last = &pip;
    }
    auto& number = need<Label>("energlist.number");
    // `last` is null if no pip is lit, for example with cost 0. The number then stays hidden, and
    // the early return protects the access to `last` below.
    number.setVisible(last && anger > cost);
    if (!number.isVisible()) return;
    constexpr float kGap = 10;
    number.setString("X" + std::to_string(anger));
    number.setPositionX(last->getPositionX() + (m_troops.isEnemy() ? -kGap : kGap) * m_scale);
}
