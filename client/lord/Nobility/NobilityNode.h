#pragma once

#include "Nobility/NobilityTables.h"
#include "platform/Node.h"

// Fills the layout MenuScene/NodeUI/KingWayNobilityNode with the seal of a title: locked until the lord has it.
void showNobility(const Node& node, const NobilityTitleConfig& title);

// What a title gives, in the texts `text1` to `text4`; those that are left over go. The colours are for what it is and
// how much.
void showPrivileges(const Node& view, const NobilityTitleConfig& title, const char* caption, const char* value);
