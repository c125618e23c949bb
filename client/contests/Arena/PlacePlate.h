#pragma once

#include <memory>

#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Theme.h"

// A plate with a short text in the arenas, usually a lord's rank. Its width depends on the text. In a layout:
//   <PlacePlate name="rank" text="486"/>
class PlacePlate : public Node {
public:
    explicit PlacePlate(const std::string& text = {});
    void setString(const std::string& text);
    void showPlace(int place);  // 0: no rank

private:
    std::shared_ptr<ThemeBox> m_rim, m_ground;
    std::shared_ptr<Label> m_number;
};

// Shows a medal for the first three ranks, and hides it for all others. Returns true if the medal is visible.
bool showMedal(Art& medal, int place);
