#include "GodBeast/BeastTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MythicalAnimalsAttributeConfig);

void MythicalAnimalsAttributeConfig::bind(Columns<MythicalAnimalsAttributeConfig>& c) {
    using Row = MythicalAnimalsAttributeConfig;
    c("id", &Row::id)("name", &Row::name)("exp_coefficient", &Row::exp_coefficient);
    c("name_picture", &Row::name_picture)("path", &Row::path);
    c("fight_offset", &Row::fight_offset)("fight_offset2", &Row::fight_offset2)("need_item", &Row::need_item);
    c("introduction", &Row::introduction)("speed", &Row::speed)("star_up", &Row::star_up);
    c("passive_skill", &Row::passive_skill)("anger", &Row::anger)("ratio", &Row::ratio);
    c("attribute", &Row::attribute)("action", &Row::action)("effect", &Row::effect);
    c("exhibition", &Row::exhibition)("book_offset", &Row::book_offset);
}
