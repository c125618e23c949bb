#pragma once

#include "Dialog.h"

class Skeleton;

// The imperial decree that ends the tutorial's ranked match.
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
