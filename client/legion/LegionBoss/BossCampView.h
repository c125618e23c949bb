#pragma once

#include "NodeView.h"

class FamilyBossChapter;

// Where the enemies of a chapter wait, under its title.
class BossCampView : public NodeView {
public:
    BossCampView() { fileName = "MenuScene/NodeUI/FamilyBossCamp"; }
    void setModel(const FamilyBossChapter& chapter);
};
