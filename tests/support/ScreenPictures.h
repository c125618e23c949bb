#pragma once

#include <string>
#include <vector>

#include "platform/Files.h"

// Compares the screen with a small picture in tests/pictures/. This finds faults that are only drawn, for example a
// cart that drives backwards.
//
//   const ScreenPictures pictures;  // before the screen opens
//   switchScene<LegionScene>();
//   wait(3);
//   pictures.compare("legion-war");
//
// If the screen looks different, the test fails and saves three pictures side by side in out/pictures/: before, now,
// and the changed places in white. With the environment variable ACCEPT=1, it stores the new picture instead.
//
// The pictures contain no texts, because fonts differ between computers. The constructor hides the final pictures
// (data/images/ and data/figures/), so that new ones change nothing here, and sets the seed of the random numbers.
class ScreenPictures {
public:
    ScreenPictures();
    ~ScreenPictures() { Files::setSearchPaths(m_usual); }
    ScreenPictures(const ScreenPictures&) = delete;
    ScreenPictures& operator=(const ScreenPictures&) = delete;

    void compare(const std::string& name) const;

private:
    const std::vector<std::string> m_usual = Files::searchPaths();
};
