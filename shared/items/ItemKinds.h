#pragma once

// The kind of an item.
enum class ItemCommonType {
    kNone = 0,
    kGameRes = 1,  // currency
    kEquip = 2,
    kProps = 3,
    kSpall = 4,  // fragment (碎片)
    kHero = 5,   // hero card
    kPropPack = 6,
    kFaBao = 7,  // magic treasure (法宝)
    kSkin = 8,
    kShenWen = 9,  // divine pattern
    kLordEquip = 11,
    kInscription = 12,
    kSpecialItem = 14,
    kRune = 15,
    kTactics = 16,
    kWarfare = 17,
    kHammer = 18,
    kTeQuanKa = 19,   // membership card (特权卡)
    kChongZhiKa = 21  // recharge card (充值卡); contains a pack of diamonds
};
