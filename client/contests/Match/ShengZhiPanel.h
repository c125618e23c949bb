#pragma once

#include "Dialog.h"

class Skeleton;

// The imperial decree at the end of the match in the tutorial (圣旨).
class ShengZhiPanel : public Dialog {
public:
    ShengZhiPanel() { fileName = "Common/NodeUI/Decree"; }

protected:
    void initNode() override;

private:
    void rest(bool rests);
    void leave();

    Skeleton* m_decree = nullptr;
};
