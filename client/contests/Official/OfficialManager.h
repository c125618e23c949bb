#pragma once

#include <string>

#include "Base/Singleton.h"

// The emperor's court.
class OfficialManager : public Singleton<OfficialManager> {
public:
    std::string getCountryName() const { return {}; }  // empty until the court has one
    // Tells of a new name of the country, once.
    bool showEditPanel() { return false; }
};
