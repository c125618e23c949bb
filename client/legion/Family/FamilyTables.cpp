/*
 * Registers the legion's tables and maps the columns of FamilyPowerConfig to its fields. The list
 * kPowers ties each power to a column and a field, and both bind and allows work from it, so
 * loading and asking can't drift apart. The rows must be loaded before allows or
 * FamilyLevelConfig::of gives a meaningful answer.
 */
#include "Family/FamilyTables.h"

#include <algorithm>

#include "Family/FamilyPowerConfig.h"
#include "Family/LegionBossTables.h"
#include "Metadatas/Table.h"

REGISTER_TABLE(FamilyPowerConfig);
REGISTER_TABLE(LegionWarPowerConfig);
REGISTER_TABLE(FamilyLevelConfig);
REGISTER_TABLE(ContributeConfig);
REGISTER_TABLE(ContributeBoxConfig);
REGISTER_TABLE(LegionShareConfig);
REGISTER_TABLE(LegionBuildingConfig);
REGISTER_TABLE(TechnologyAdditionConfig);
REGISTER_TABLE(LegionMilitaryConfig);
REGISTER_TABLE(LegionStagePrepareConfig);
REGISTER_TABLE(LegionStageConfig);
REGISTER_TABLE(LegionBossRankConfig);

namespace {
using Row = FamilyPowerConfig;
// One entry per power. The order is free, since entries are found by their power; a power without
// an entry is neither loaded nor granted.
constexpr struct {
    FamilyPower power;
    const char* column;
    int Row::*allowed;
} kPowers[] = {{FamilyPower::kAgreeApplying, "agree", &Row::agree},
               {FamilyPower::kKickOff, "out", &Row::out},
               {FamilyPower::kDismiss, "dissolution", &Row::dissolution},
               {FamilyPower::kRename, "change_name", &Row::change_name},
               {FamilyPower::kChangeDesc, "change_declaration", &Row::change_declaration},
               {FamilyPower::kUpgrade, "level_up", &Row::level_up},
               {FamilyPower::kOpenShop, "open_shop", &Row::open_shop},
               {FamilyPower::kOpenStage, "open_stage", &Row::open_stage},
               {FamilyPower::kUnlockBuild, "lock_building", &Row::lock_building},
               {FamilyPower::kUpgradeBuild, "up_building", &Row::up_building},
               {FamilyPower::kSendMail, "sendmail", &Row::sendmail},
               {FamilyPower::kRelieve, "relieve", &Row::relieve},
               {FamilyPower::kInherit, "successor", &Row::successor},
               {FamilyPower::kResearch, "research", &Row::research},
               {FamilyPower::kCdTime, "cd_time", &Row::cd_time},
               {FamilyPower::kReceiptor, "receiptor", &Row::receiptor},
               {FamilyPower::kBidders, "bidders", &Row::bidders},
               {FamilyPower::kEnroll, "enroll", &Row::enroll},
               {FamilyPower::kDeclareMwar, "declare_war", &Row::declare_war},
               {FamilyPower::kPromotion, "promotion", &Row::promotion},
               {FamilyPower::kAppointMilitary, "appoint_military", &Row::appoint_military},
               {FamilyPower::kSelect, "select", &Row::select}};
}  // namespace

void FamilyPowerConfig::bind(Columns<FamilyPowerConfig>& c) {
    c("level", &Row::id)("title", &Row::title)("sequence", &Row::sequence)("appoint", &Row::appoint);
    for (const auto& [power, column, allowed] : kPowers) c(column, allowed);
}

bool FamilyPowerConfig::allows(FamilyPower power) const {
    // The entry leads to the field of this post: for kKickOff it is out, so a value of 1 there
    // allows it and 0 forbids it.
    const auto found = std::ranges::find(kPowers, power, [](const auto& entry) { return entry.power; });
    return found != std::end(kPowers) && this->*found->allowed > 0;
}

const FamilyLevelConfig& FamilyLevelConfig::of(int level) {
    // With rows for levels 1 to 10, level 12 gets the row of level 10. That needs the highest
    // level to stand last and the table to have at least one row. A level below the first row
    // would get the last one too.
    const FamilyLevelConfig* row = find(level);
    return row ? *row : rows().back();
}
