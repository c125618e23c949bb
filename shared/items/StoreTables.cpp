/*
 * Describes the shops in one list and looks up a shop by type or name, the price and favour of its
 * next paid refresh, and the favour limits for a lord level. The list stores limitsIn() as a
 * function, so the level tables are read when the limits are asked for and not while the list is
 * built.
 */
#include "shared/items/StoreTables.h"

#include <algorithm>
#include <map>

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Util/FindIn.h"
#include "shared/items/StoreTypes.h"

REGISTER_TABLE(StorePriceConfig);
REGISTER_TABLE(JLevelConfig);
REGISTER_TABLE(ZLevelConfig);
REGISTER_TABLE(BudoLevelConfig);
REGISTER_TABLE(MythicalAnimalsStoreLevelConfig);
REGISTER_TABLE(JStoreConfig);
REGISTER_TABLE(MeritStoreConfig);
REGISTER_TABLE(RelicStoreConfig);
REGISTER_TABLE(JSecretStoreConfig);
REGISTER_TABLE(BudoScoreConfig);
REGISTER_TABLE(BudoSecretStoreConfig);
REGISTER_TABLE(MythicalAnimalsStoreConfig);
REGISTER_TABLE(MythicalAnimalSecretStoreConfig);
REGISTER_TABLE(JRareStoreConfig);
REGISTER_TABLE(OfficeStoreConfig);
REGISTER_TABLE(PrestigeConfig);
REGISTER_TABLE(ArenaCommonShopConfig);
REGISTER_TABLE(ArenaFirstShopConfig);
REGISTER_TABLE(TopArenaCommonShopConfig);
REGISTER_TABLE(TopArenaFirstShopConfig);
REGISTER_TABLE(CompetitionShopConfig);
REGISTER_TABLE(ContributionShopConfig);
REGISTER_TABLE(CommonShopConfig);
REGISTER_TABLE(LevelShopConfig);
REGISTER_TABLE(MilitaryShopConfig);
REGISTER_TABLE(FundsShopConfig);
REGISTER_TABLE(LordEquipShopConfig);
REGISTER_TABLE(ShopMappingConfig);
REGISTER_TABLE(ItemShopConfig);

namespace {

// Returns the favour limits for a lord level. Levels above the last range use the last range.
template <class Row>
StoreKind::Limits limitsIn(int level) {
    // Only last_level counts, so a level in a gap between two ranges belongs to the upper one. If
    // rows share a last level, the later row wins.
    std::map<int, int> bands;  // favour limits by the last level of their range
    for (const Row& row : Row::rows()) bands[row.last_level] = row.favour_limit;
    if (bands.empty()) return {};
    const auto last = std::prev(bands.end());
    const auto now = level > last->first ? last : bands.lower_bound(level);
    // The pair holds the limit of this range and that of the next; the last range repeats its own,
    // since no entry follows it. With ranges up to 30 and 60 and limits 100 and 200, level 30
    // gives 100 and 200, while 31 and 75 give 200 twice.
    return {now->second, (now == last ? now : std::next(now))->second};
}

constexpr int kSoul = 110, kMerit = 107, kSkillScroll = 168, kBeastSoul = 302, kStone = 307;  // rows of ItemConfig
constexpr int kToken = 118, kWarToken = 119;                                                  // rows of ItemConfig

using enum StoreType;
using enum StoreGroup;
// Values belong to the members of StoreKind by position, and those left out at the end keep their
// defaults. The first entry has to stay first, because storeByName() falls back to it.
const StoreKind kKinds[] = {
    {kZhangong, "kZhangong", kCommon, kMerit, true, kWarToken, kZhangongMystery, limitsIn<ZLevelConfig>},
    {kJianghun, "kJianghun", kCommon, kSoul, false, kToken, kJianghunMystery, limitsIn<JLevelConfig>},
    {kJifen, "kJifen", kCommon, kSkillScroll, false, kWarToken, kJifenMystery, limitsIn<BudoLevelConfig>},
    {kAnimalShop, "kAnimalShop", kCommon, kBeastSoul, false, kToken, kAnimalMystery, limitsIn<JLevelConfig>},
    {kBattlefieldShop, "kBattlefieldShop", kCommon, 0, false, kWarToken},
    {kZhangongMystery, "kZhangongMystery", kMystery, kMerit, true, 0, kZhangongMystery, limitsIn<ZLevelConfig>},
    {kJianghunMystery, "kJianghunMystery", kMystery, kSoul, false, 0, kJianghunMystery, limitsIn<JLevelConfig>},
    {kJifenMystery, "kJifenMystery", kMystery, kSkillScroll, true, 0, kJifenMystery, limitsIn<BudoLevelConfig>},
    {kAnimalMystery, "kAnimalMystery", kMystery, kBeastSoul, false, 0, kAnimalMystery, limitsIn<JLevelConfig>},
    {kJianghunBaoge, "kJianghunBaoge", kBaoge},
    {kRankBaoge, "kRankBaoge", kBaoge},
    {kMingWangBaoge, "kMingWangBaoge", kBaoge},
    {kArena, "kArena", kArenaShop},
    {kArenaBaoge, "kArenaBaoge", kArenaShop},
    {kFamilyContribution, "kFamilyContribution", kFamily},
    {kFamilyShare, "kFamilyShare", kFamily},
    {kFamilyLevel, "kFamilyLevel", kFamily},
    {kFamilyFight, "kFamilyFight", kFamily},
    {kHeroEquipShop, "kHeroEquipShop", kHeroEquip, kStone}};
// Lets kindOf() return a lasting reference even for a type that isn't in the list.
const StoreKind kNone;

}  // namespace

const StoreKind& kindOf(StoreType type) {
    const auto* found = std::ranges::find(kKinds, type, &StoreKind::type);
    return found == std::end(kKinds) ? kNone : *found;
}

// The refresh prices of the battlefield shop are in ArgConfig, as pairs of a number of refreshes and the price up to
// this number. Refreshes of this shop give no favour.
StoreRefresh refreshOf(StoreType type, int paid) {
    const StorePriceConfig* row = stepOf(StorePriceConfig::rows(), paid);
    // Without a row there are no prices to read for the four shops below, so they take the default
    // branch, too.
    switch (row ? type : kBattlefieldShop) {
        case kJianghun: return {row->price1, row->favours1};
        case kZhangong: return {row->price2, row->favours2};
        case kJifen: return {row->price3, row->favours3};
        case kAnimalShop: return {row->price4, row->favours4};
        default: break;
    }
    const auto steps = ArgConfig::getPairs("remains_shop_refresh_cost");
    // The comparison is strict because paid counts the refreshes already bought. With the pairs
    // (3, 10) and (6, 20), paid 2 costs 10 and paid 3 costs 20; from 6 on, the last price stays.
    const auto step = std::ranges::find_if(steps, [paid](const auto& entry) { return paid < entry.first; });
    return {steps.empty() ? 0 : step == steps.end() ? steps.back().second : step->second, 0};
}

StoreType storeByName(std::string_view name) {
    // The whole name must match, including case. An unknown name gives the first shop, not an
    // empty kind as in kindOf().
    const auto* found = std::ranges::find(kKinds, name, &StoreKind::name);
    return found == std::end(kKinds) ? kKinds[0].type : found->type;
}
