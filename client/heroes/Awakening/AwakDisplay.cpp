/*
 * Turns the table row of an awakening stage and the hero's state into the texts that the awakening
 * dialogs show. A stage without a row gives empty texts, so callers may ask about the stage after
 * the last.
 */
#include "Awakening/AwakDisplay.h"

#include "Hero/Hero.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/HeroAwak.h"

AwakeEffect getAwakeTitle(const Hero& hero, int stage) {
    const auto row = hero.getAwake().getParagraphInfor(stage);
    if (!row) return {};
    if (stage < AwakdValue::ParagraphLimit) return {row->awake_skill_title, row->awake_skill_des};
    // The last stage's title goes before the skill's name. An unknown skill id leaves that title
    // alone, with no description.
    const auto skill = SkillConfig::find(hero.getAwakenSkillId());
    return {row->awake_skill_title + (skill ? skill->name : ""), skill ? skill->desp : ""};
}

void showAwakeEffect(const Node& node, const Hero& hero, int stage, bool isAwakened) {
    const auto [title, description] = getAwakeTitle(hero, stage);
    node.need<Label>("effect").setString(title);
    node.need<Label>("desc").setColorId(isAwakened ? "New1" : "New3");
    node.need<Label>("desc").setRichText(description);
}

std::string getParagraphUnlockLimit(const Hero& hero, int stage) {
    const auto row = hero.getAwake().getParagraphInfor(stage);
    return row && hero.getLevel() < row->awake_level ? Serialize::format("Awake_HeroAwake_1", row->awake_level) : "";
}
