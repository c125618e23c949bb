#include "Hero/HeroDisplay.h"

#include <fmt/format.h>

#include <cmath>

#include "Battle/AttrInfo.h"
#include "Util/NodeUtil.h"
#include "Util/Number.h"
#include "platform/Files.h"

std::string getHeroIcon(int portrait) { return "Hero/" + std::to_string(portrait) + ".png"; }

std::string getRedHeroIcon(int heroId) {
    const std::string red = "Hero/" + std::to_string(heroId) + "_red.png";
    return Files::exists(red) ? red : getHeroIcon(heroId);
}

std::string getSkillIcon(int icon) { return "Icons/Skill/" + std::to_string(icon) + ".png"; }

AttrText getAttrStr(int attrId, double amount, bool isExact) {
    const std::string name = getAttrName(attrId);
    if (!isPercentAttr(attrId)) return {name, fmt::format("{:+}", Number::ceilOrFloor(amount, false))};
    if (isExact) return {name, fmt::format("{:+.2f}%", amount * 100)};
    return {name, fmt::format("{:+}%", Number::round(amount * 100))};
}

void createAttrEffect(Node* anchor, int rows, float spacing, int leastRows) {
    if (!anchor || rows <= 0) return;
    anchor->removeAllChildren();
    for (int row = 0; row < std::max(rows, leastRows); ++row) {
        const auto effect = createEffect("ShuXing");
        effect->setPosition(0, -spacing * static_cast<float>(row));
        anchor->addChild(effect);
    }
}
