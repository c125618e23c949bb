#pragma once

#include <optional>
#include <utility>

// The ids that the server uses for the lord's values. Fields of msgs10200 with these values have the same names.
enum class PlayerAttr {
    id = 1,
    icon = 2,
    name = 3,  // text, not a number
    level = 4,
    power = 5,  // stamina
    reserveExp = 6,
    exp = 7,
    silver = 8,
    gold = 9,
    diamond = 10,  // diamonds (元宝)
    map_id = 11,
    zhangong = 12,  // battle merit (战功)
    soul = 13,
    power_buy_times = 14,
    jingjibi = 15,        // coins of the arena
    contributionbi = 16,  // contribution coins (贡献币)
    mana = 17,
    role_create_time = 18,
    supercompetebi = 19,  // coins of the peak arena
    skill_reel = 20,
    group_war_map_id = 23,
    title = 24,
    effect = 25,
    jungong = 26,  // military merit (军功)
    world_chat_num = 27,
    mingwang = 30,  // fame (名望)
    mingwang_level = 31,
    cityicon = 32,
    mounticon = 33,
    system_open_reward = 34,  // list
    animalsoul = 35,
    user_code = 36,  // text
    equip_stone = 37,
    runnestone_composite_return = 38,
    map_type = 39,
    quiz_score = 40,
    expedition = 41,
    bt_gift_list = 42,  // list
};

// Returns the lord's value in which a currency is stored, or nothing if there is no such value. `itemId` is the
// currency's item id.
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

// The type of a world map. A map of any type except kKing belongs to a ranked match.
enum class PlayerMapType {
    kKing = 100  // the emperor war (皇帝战)
};

// The kinds of looks that a lord can collect and wear.
enum class PlayerEffectType {
    icon = 1,
    title = 2,
    effect = 3,
    cityicon = 4,
    mounticon = 5,
    kCount = 5
};
