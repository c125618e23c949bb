#pragma once

#include <map>
#include <string>

#include "platform/Geometry.h"
#include "shared/war/GameMap.h"
#include "shared/war/LegionMapTables.h"

// The areas of a map's cities in the cell editor (LegionEditScene). They are a copy of CeilsConfig, or of
// RescueCeilsConfig for the rescue war.
class EditedCeils {
public:
    explicit EditedCeils(GameMapType map);

    const std::map<int, CityCeils>& getCitys() const { return m_citys; }
    static int keyAt(Vec point);  // number of the cell at this point of the map
    // Returns the colour of a city for Art, or "" if the city has none.
    static std::string tonesOf(const CityCeils& city);

    // Selects the city for add(). A city that isn't in the table yet gets the next colour.
    void selectCity(int id);
    int getCity() const { return m_city; }
    // add() and remove() return true if something has changed. They do nothing until a city is selected. A cell can
    // belong to only one city. remove() also removes cells from cities that aren't selected.
    bool add(int key);
    bool remove(int key);

    std::string getFile() const;  // path of the table; "" if the file doesn't exist
    bool save() const;

private:
    CityCeils* ownerOf(int key);
    const char* m_file;
    std::map<int, CityCeils> m_citys;
    int m_city = 0, m_color = 1;
};
