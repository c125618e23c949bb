#pragma once

#include "shared/heroes/HeroTables.h"

// The inscriptions (铭文) for the lord's equipment. Each position has one row per quality and one for the perfect
// inscription, which has the highest value of each attribute.
struct InscriptionConfig : Table<InscriptionConfig> {
    static Found<InscriptionConfig> of(int pos, int quality) { return find(keyOf(pos, 10000, quality * 100)); }
    static Found<InscriptionConfig> perfectOf(int pos) {
        constexpr int kBest = 5;
        return find(of(pos, kBest)->id + 1);
    }

    int id = 0;    // position * 10000 + quality * 100; the perfect inscription has 1 more
    int solt = 0;  // position of the equipment
    int quality = 0;
    int item_id = 0;           // item id of the perfect inscription; unused in the other rows
    int inscription_item = 0;  // item id of the ordinary inscription of this quality
    int attribute_num = 0;
    AttrPairs attribute;  // only for the perfect inscription; the server draws the attributes of the others at random
    std::vector<int> stunt_id, stunt_radio;
    FIELDS(id, solt, quality, item_id, inscription_item, attribute_num, attribute, stunt_id, stunt_radio);
};

// The lowest and highest value of an attribute, by position and by the attribute's own quality.
struct InscriptionAttributeValueConfig : Table<InscriptionAttributeValueConfig> {
    static Found<InscriptionAttributeValueConfig> of(int pos, int quality, int attrId) {
        return find(keyOf(keyOf(pos, 10, quality), 1000, attrId));
    }

    int id = 0;  // position * 10000 + quality * 1000 + attribute
    int solt = 0, quality = 0, type = 0;
    double min_range = 0, max_range = 0;
    FIELDS(id, solt, quality, type, min_range, max_range);
};
