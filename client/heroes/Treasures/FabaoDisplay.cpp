/*
 * Builds the text lines that describe stars 1 to 5 of a treasure, each with its attribute factor
 * in percent and, if there is one, the skill or attribute that the star adds.
 */
#include "Treasures/FabaoDisplay.h"

#include <cmath>

#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "shared/heroes/FabaoUtil.h"

static std::string textOf(const FabaoUtil::StarGain& gain) {
    // The last digit of the skill's id is put into the text as a number, for example 4 for the id
    // 1234.
    if (gain.skill > 0)
        return Serialize::format("fabao_star_skill", FabaoUtil::getSkillName(gain.skill), gain.skill % 10);
    const AttrText attribute = getAttrStr(gain.attribute.first, gain.attribute.second);
    return attribute.name + attribute.value;
}

std::vector<std::string> getStarLines(int itemId, std::optional<int> reached) {
    constexpr int kStars = 5;
    std::vector<std::string> lines;
    for (int star = 1; star <= kStars; ++star) {
        const double factor = FabaoUtil::getStarLevelAttributesEnhanciveFactor(itemId, star);
        const auto gain = FabaoUtil::getDifferentBetweenStarLevel(itemId, star - 1, star);
        // Rounding matters because a factor such as 0.29 times 100 can fall just below 29 and
        // would be cut to 28.
        std::string line = Serialize::format("fabao_star_line", Number::numberToWord(star), std::lround(factor * 100));
        if (gain) line += "，" + textOf(*gain);
        if (reached) line.insert(0, star <= *reached ? "<Q5>" : "<Study1>");
        lines.push_back(line);
    }
    return lines;
}
