#pragma once

#include <memory>

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Theme.h"

// A place in an arena, on a plate as wide as its number. In a layout: <PlacePlate name="rank" text="486"/>
class PlacePlate : public Node {
public:
    explicit PlacePlate(const std::string& text = {});
    void setString(const std::string& text);
    void showPlace(int place);  // 0: none yet

private:
    std::shared_ptr<ThemeBox> m_rim, m_ground;
    std::shared_ptr<Label> m_number;
};

// The first three places have a medal, other places hide it. Whether this one has.
bool showMedal(Art& medal, int place);
