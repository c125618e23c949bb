// The skills of treasures (专属特技).

#include "Serialize.h"
#include "Util/Number.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/FabaoUtil.h"

std::string FabaoUtil::getSkillName(int skillId) {
    const auto row = SkillConfig::find(skillId);
    return row ? row->name : "";
}

FabaoUtil::SkillLines FabaoUtil::getSkillDescriptionList(int itemId, int skillId, bool hidesStars) {
    constexpr int kLevels = 6;
    std::map<int, int> stars;  // the lowest star that gives the skill, by skill id
    // The stars are visited upwards and try_emplace keeps the first entry, so a skill that stars
    // 3, 4 and 5 share is stored with 3.
    for (int star = 0; star <= getFabaoMaxStarLevel(itemId); ++star)
        stars.try_emplace(getFabaoSkillId(itemId, star), star);
    SkillLines list;
    for (int level = 1; level <= kLevels; ++level) {
        // The division drops the level digit: skill 1234 gives the ids 1231 to 1236.
        const int id = skillId / 10 * 10 + level;
        std::string state;
        // Skill 1234 marks levels 1 to 4 as active, and `reached` ends at 4. Higher levels name
        // the star that brings them, if there is one.
        if (!hidesStars && id <= skillId) {
            state = Serialize::text("fabao_skill_active");
            list.reached = level;
        } else if (!hidesStars && stars.contains(id)) {
            state = Serialize::format("fabao_skill_star", Number::numberToWord(stars[id]));
        }
        const auto row = SkillConfig::find(id);
        list.lines.push_back(Serialize::format("fabao_skill_line", level, row ? row->desp : "", state));
    }
    return list;
}
