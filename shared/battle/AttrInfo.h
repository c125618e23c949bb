#pragma once

#include <string>

#include "Metadatas/TableRows.h"

enum class ValueType {
    kNumber = 1,
    kPercent = 2
};

// The name of an attribute, and whether its value is shown as a number or as a percentage.
struct AttrInfo : Table<AttrInfo> {
    int id = 0;
    std::string name;
    ValueType valueType = ValueType::kNumber;
    FIELDS(id, name, valueType);
};
std::string getAttrName(int attrId);  // returns the id as text if the attribute is unknown
bool isPercentAttr(int attrId);
