/*
 * Adds the way home to the overlay and judges the screen's width.
 */
#include "World/WorldUI.h"

#include "Home/MenuScene.h"

void WorldUI::init() {
    HomeUI::init();
    need("goto").onTap([] { switchScene<MenuScene>(); });
}

bool WorldUI::isNarrow() {
    // A width of exactly 930 still counts as wide enough.
    constexpr float kOneLine = 930;
    return Application::instance().visibleRect().width < kOneLine;
}
