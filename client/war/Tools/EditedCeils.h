#pragma once

#include <map>
#include <string>

#include "WarMap/GameMap.h"
#include "WarMap/LegionMapTables.h"
#include "platform/Geometry.h"

// The lands of a map's cities while a developer draws them: a copy of CeilsConfig or, for the rescue war,
// RescueCeilsConfig.
class EditedCeils {
public:
    explicit EditedCeils(GameMapType map);

    const std::map<int, CityCeils>& getCitys() const { return m_citys; }
    static int keyAt(Vec point);  // of the cell there
    // Of a city, as Art takes them; "" for one outside the palette.
    static std::string tonesOf(const CityCeils& city);

    // The city that gets cells from now on. A new one gets the next colour.
    void selectCity(int id);
    int getCity() const { return m_city; }
    // Both tell whether anything changed. A cell belongs to one city at most, and any city's can be removed.
    bool add(int key);
    bool remove(int key);

    std::string getFile() const;  // where it is saved; "" without one
    bool save() const;

private:
    CityCeils* ownerOf(int key);
    const char* m_file;
    std::map<int, CityCeils> m_citys;
    int m_city = 0, m_color = 1;
};
