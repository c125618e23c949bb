/*
 * Turns a row of the drum table into its display name and picture.
 */
#include "Drum/DrumDisplay.h"

#include "platform/Label.h"
#include "platform/Sprite.h"

std::string drumNameOf(const DrumConfig& row) {
    // Levels run from 1 without a gap, so the row count equals the highest id.
    const bool isTop = row.id == static_cast<int>(DrumConfig::rows().size());
    return isTop ? row.rank_name : row.rank_name + " " + row.level;
}

void showDrum(const Node& place, const DrumConfig& row) {
    place.need<Sprite>("drumkuang").setImage(row.drum_icon3);
    place.need<Label>("drumname").setString(drumNameOf(row));
}
