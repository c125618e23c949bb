/*
 * Registers the table structs for the server, finds mistakes in the JSON of the tables, and looks
 * up rows by luck. The check stops at the first bad file, so one call reports one error.
 */
#include "ServerTables.h"

#include <nlohmann/json.hpp>

#include "Metadatas/Table.h"
#include "platform/Files.h"

REGISTER_TABLE(ActivityCalendarConfig);
REGISTER_TABLE(ArenaNPCConfig);
REGISTER_TABLE(ArenaRankingConfig);
REGISTER_TABLE(ArenaSoltConfig);
REGISTER_TABLE(ArmEffectConfig);
REGISTER_TABLE(CompetitionRoundConfig);
REGISTER_TABLE(InscriptionAttributeConfig);
REGISTER_TABLE(InscriptionItemConfig);
REGISTER_TABLE(InscriptionLuckyConfig);
REGISTER_TABLE(CardRecruitConfig);
REGISTER_TABLE(LimitRecruitConfig);
REGISTER_TABLE(EmbroideredRewardConfig);
REGISTER_TABLE(BattleBoxConfig);
REGISTER_TABLE(ItemMappingConfig);

std::string findSyntaxError() {
    for (const std::string& file : Files::list("tables")) {
        // A file that can't be read counts as empty text. That isn't valid JSON, so it is reported
        // too.
        const std::string text = Files::read(file).value_or("");
        if (nlohmann::json::accept(text)) continue;  // faster than parse(), which tells the place of an error
        try {
            static_cast<void>(nlohmann::json::parse(text));
        } catch (const nlohmann::json::parse_error& error) {
            const std::string reason = error.what();  // "[an error code] parse error at line 3, column 5: ..."
            return Files::find(file) + ": " + reason.substr(reason.find(' ') + 1);
        }
    }
    return "";
}

const InscriptionLuckyConfig& InscriptionLuckyConfig::of(int fortune) {
    // The loop has no break, so the last fitting row in table order wins, and rows must ascend by
    // min_num. With 0, 50 and 100, a fortune of 70 gives the second row, and -5 the first.
    const InscriptionLuckyConfig* last = &rows().front();
    for (const InscriptionLuckyConfig& row : rows()) {
        if (row.min_num <= fortune) last = &row;
    }
    return *last;
}
