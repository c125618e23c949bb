#pragma once

#include <string>

#include "Metadatas/TableRows.h"

enum class ValueType {
    kNumber = 1,
    kPercent = 2
};

// How an attribute is shown.
struct AttrInfo : Table<AttrInfo> {
    int id = 0;
    std::string name;
    ValueType valueType = ValueType::kNumber;
    FIELDS(id, name, valueType);
};
std::string getAttrName(int attrId);  // its number for an unknown one
bool isPercentAttr(int attrId);
