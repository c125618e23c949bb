#pragma once

#include "NodeView.h"

class FamilyBossChapter;

// A picture of a chapter of the legion boss: the enemies' camp and the chapter's title.
class BossCampView : public NodeView {
public:
    BossCampView() { fileName = "MenuScene/NodeUI/FamilyBossCamp"; }
    void setModel(const FamilyBossChapter& chapter);
};
