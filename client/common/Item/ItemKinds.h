#pragma once

#include <array>
#include <optional>
#include <utility>

#include "Player/PlayerAttr.h"

// The kind of an item.
enum class ItemCommonType {
    kNone = 0,
    kGameRes = 1,  // currency
    kEquip = 2,
    kProps = 3,
    kSpall = 4,  // fragment
    kHero = 5,   // hero card
    kPropPack = 6,
    kFaBao = 7,  // magic treasure
    kSkin = 8,
    kShenWen = 9,  // divine pattern
    kLordEquip = 11,
    kInscription = 12,
    kSpecialItem = 14,
    kRune = 15,
    kTactics = 16,
    kWarfare = 17,
    kHammer = 18,
    kTeQuanKa = 19,   // privilege card
    kChongZhiKa = 21  // recharge card
};

// Which value of the player record a currency is; none for what lies in the bag.
constexpr std::optional<PlayerAttr> attrOfCurrency(int itemId) {
    using enum PlayerAttr;
    constexpr std::pair<int, PlayerAttr> kAttrs[] = {
        {101, gold},           {102, diamond},    {103, power},   {104, exp},        {105, reserveExp},
        {107, zhangong},       {108, silver},     {110, soul},    {125, jingjibi},   {127, contributionbi},
        {161, supercompetebi}, {168, skill_reel}, {176, jungong}, {178, expedition}, {302, animalsoul},
        {307, equip_stone},    {335, quiz_score}};
    for (const auto& [id, attr] : kAttrs) {
        if (id == itemId) return attr;
    }
    return std::nullopt;
}
