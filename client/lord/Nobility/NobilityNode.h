#pragma once

#include "platform/Node.h"
#include "shared/lord/NobilityTables.h"

// Fills the layout MenuScene/NodeUI/KingWayNobilityNode with the seal of a title. The seal is grey until the lord has
// the title.
void showNobility(const Node& node, const NobilityTitleConfig& title);

// Shows the benefits of a title in the labels `text1` to `text4` and hides unused labels. `caption` and `value` are ids
// of colours for the first and the second part of each text.
void showPrivileges(const Node& view, const NobilityTitleConfig& title, const char* caption, const char* value);
