/*
 * Registers the tables of the legion and its weekly boss, and answers questions that need more
 * than one plain row lookup. allows() finds the column for a right through kPowers and reads it
 * from its own row. getPosts() goes from the posts in its row to their titles in
 * FamilyPowerConfig.
 */
#include "shared/legion/FamilyTables.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/LegionBossTables.h"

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
REGISTER_TABLE(PersonalBossRankConfig);

namespace {
using Row = FamilyPowerConfig;
// Links a right to its column with a member pointer. A right without an entry here is denied to
// every post, whatever the table says.
constexpr struct {
    FamilyPower power;
    int Row::* allowed;
} kPowers[] = {{FamilyPower::kAgreeApplying, &Row::agree},
               {FamilyPower::kKickOff, &Row::out},
               {FamilyPower::kDismiss, &Row::dissolution},
               {FamilyPower::kRename, &Row::change_name},
               {FamilyPower::kChangeDesc, &Row::change_declaration},
               {FamilyPower::kUpgrade, &Row::level_up},
               {FamilyPower::kOpenShop, &Row::open_shop},
               {FamilyPower::kOpenStage, &Row::open_stage},
               {FamilyPower::kUnlockBuild, &Row::lock_building},
               {FamilyPower::kUpgradeBuild, &Row::up_building},
               {FamilyPower::kSendMail, &Row::sendmail},
               {FamilyPower::kRelieve, &Row::relieve},
               {FamilyPower::kInherit, &Row::successor},
               {FamilyPower::kResearch, &Row::research},
               {FamilyPower::kCdTime, &Row::cd_time},
               {FamilyPower::kReceiptor, &Row::receiptor},
               {FamilyPower::kBidders, &Row::bidders},
               {FamilyPower::kEnroll, &Row::enroll},
               {FamilyPower::kDeclareMwar, &Row::declare_war},
               {FamilyPower::kPromotion, &Row::promotion},
               {FamilyPower::kAppointMilitary, &Row::appoint_military},
               {FamilyPower::kSelect, &Row::select}};
}  // namespace

bool FamilyPowerConfig::allows(FamilyPower power) const {
    const auto found = std::ranges::find(kPowers, power, [](const auto& entry) { return entry.power; });
    // The end check must come first, because without a match `found` points past the array.
    return found != std::end(kPowers) && this->*found->allowed > 0;
}

std::string LegionWarPowerConfig::getPosts() const {
    std::string names;
    for (const int post : power_list) {
        const auto row = FamilyPowerConfig::find(post);
        // A post without a row is skipped and leaves no stray separator: if 2 has no row, {1, 2,
        // 3} gives two titles with one "、" between them.
        if (row) names += (names.empty() ? "" : "、") + row->title;
    }
    return names;
}

const FamilyLevelConfig& FamilyLevelConfig::of(int level) {
    const auto row = find(level);
    // Any level without a row gets the last one, even a level below the first. The table must not
    // be empty, since back() needs a row.
    return row ? *row : rows().back();
}
