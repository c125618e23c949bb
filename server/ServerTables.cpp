#include "ServerTables.h"

#include "Metadatas/Table.h"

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

const InscriptionLuckyConfig& InscriptionLuckyConfig::of(int fortune) {
    const InscriptionLuckyConfig* last = &rows().front();
    for (const InscriptionLuckyConfig& row : rows()) {
        if (row.min_num <= fortune) last = &row;
    }
    return *last;
}
