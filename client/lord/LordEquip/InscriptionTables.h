#pragma once

#include "Hero/HeroTables.h"

// The inscriptions of the lord's equipment. A position has one for each quality, and a perfect one.
struct InscriptionConfig : Table<InscriptionConfig> {
    static const InscriptionConfig* of(int pos, int quality) { return find(keyOf(pos, 10000, quality * 100)); }
    static const InscriptionConfig* perfectOf(int pos) {
        constexpr int kBest = 5;
        return find(of(pos, kBest)->id + 1);
    }

    int id = 0;    // position * 10000 + quality * 100; the perfect one has 1 more
    int solt = 0;  // the position that it fits
    int quality = 0;
    int item_id = 0;           // of the perfect one; for the others a number that no item has
    int inscription_item = 0;  // the stone of this position and quality
    int attribute_num = 0;
    AttrPairs attribute;  // of the perfect one; the others' are drawn by the server for each stone
    std::vector<int> stunt_id, stunt_radio;
    FIELDS(id, solt, quality, item_id, inscription_item, attribute_num, attribute, stunt_id, stunt_radio);
};

// What an attribute of an inscription is worth at least and at most, by its own quality.
struct InscriptionAttributeValueConfig : Table<InscriptionAttributeValueConfig> {
    static const InscriptionAttributeValueConfig* of(int pos, int quality, int attrId) {
        return find(keyOf(keyOf(pos, 10, quality), 1000, attrId));
    }

    int id = 0;  // position * 10000 + quality * 1000 + attribute
    int solt = 0, quality = 0, type = 0;
    double min_range = 0, max_range = 0;
    FIELDS(id, solt, quality, type, min_range, max_range);
};
