/*
 * Registers the rows of the shop tables and holds the fixed list of shop properties, which is
 * searched by type or by name. Shops with favour carry a function that works out their limits from
 * a table of level bands when it is called, so the list itself holds no table data. Both searches
 * have a fallback and always return something usable.
 */
#include "Store/StoreTables.h"

#include <algorithm>
#include <map>

#include "Metadatas/Table.h"
#include "Store/StoreTypes.h"

REGISTER_TABLE(StorePriceConfig);
REGISTER_TABLE(JLevelConfig);
REGISTER_TABLE(ZLevelConfig);
REGISTER_TABLE(BudoLevelConfig);
REGISTER_TABLE(MythicalAnimalsStoreLevelConfig);
REGISTER_TABLE(JStoreConfig);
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

// Above the last band that one holds.
template <class Row>
StoreKind::Limits limitsIn(int level) {
    // Only the end of each band counts; init_level isn't read. The map sorts the bands, so the
    // rows may come in any order, and of two with the same end the later one wins.
    std::map<int, int> bands;  // by their last level
    for (const Row& row : Row::rows()) bands[row.last_level] = row.favour_limit;
    if (bands.empty()) return {};
    const auto last = std::prev(bands.end());
    // lower_bound finds the first band that ends at or above the level. With ends 30, 60, 90 and
    // limits 100, 200, 300, level 30 gives 100 and 200, level 31 gives 200 and 300, and level 95
    // gives 300 twice. Testing for the last band first keeps the search from returning end().
    const auto now = level > last->first ? last : bands.lower_bound(level);
    return {now->second, (now == last ? now : std::next(now))->second};
}

constexpr int kSoul = 110, kMerit = 107, kSkillScroll = 168, kBeastSoul = 302, kStone = 307;
constexpr int kToken = 118, kWarToken = 119;

using enum StoreType;
using enum StoreGroup;
// kZhangong must stay first, because storeByName() falls back to the first entry. Short entries
// use the defaults of StoreKind, so their mystery shop is the shop itself.
const StoreKind kKinds[] = {
    {kZhangong, "kZhangong", kCommon, kMerit, true, kWarToken, kZhangongMystery, &StorePriceConfig::price2,
     limitsIn<ZLevelConfig>},
    {kJianghun, "kJianghun", kCommon, kSoul, false, kToken, kJianghunMystery, &StorePriceConfig::price1,
     limitsIn<JLevelConfig>},
    {kJifen, "kJifen", kCommon, kSkillScroll, false, kWarToken, kJifenMystery, &StorePriceConfig::price3,
     limitsIn<BudoLevelConfig>},
    {kAnimalShop, "kAnimalShop", kCommon, kBeastSoul, false, kToken, kAnimalMystery, &StorePriceConfig::price4,
     limitsIn<JLevelConfig>},
    {kBattlefieldShop, "kBattlefieldShop", kCommon, 0, false, kWarToken},
    {kZhangongMystery, "kZhangongMystery", kMystery, kMerit, true, 0, kZhangongMystery, nullptr,
     limitsIn<ZLevelConfig>},
    {kJianghunMystery, "kJianghunMystery", kMystery, kSoul, false, 0, kJianghunMystery, nullptr,
     limitsIn<JLevelConfig>},
    {kJifenMystery, "kJifenMystery", kMystery, kSkillScroll, true, 0, kJifenMystery, nullptr,
     limitsIn<BudoLevelConfig>},
    {kAnimalMystery, "kAnimalMystery", kMystery, kBeastSoul, false, 0, kAnimalMystery, nullptr, limitsIn<JLevelConfig>},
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
// Stands in for types without an entry, such as kFabao and kFamilyFunds. Its limits pointer is
// null, so test it before calling.
const StoreKind kNone;

}  // namespace

const StoreKind& kindOf(StoreType type) {
    // The reference points to a constant that lives as long as the program. For a type without an
    // entry, the type in the result is kFabao, not the one asked for.
    const auto* found = std::ranges::find(kKinds, type, &StoreKind::type);
    return found == std::end(kKinds) ? kNone : *found;
}

StoreType storeByName(std::string_view name) {
    // The name must match exactly, including upper and lower case.
    const auto* found = std::ranges::find(kKinds, name, &StoreKind::name);
    return found == std::end(kKinds) ? kKinds[0].type : found->type;
}
