#pragma once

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
