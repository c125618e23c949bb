#pragma once

#include "Dialog.h"

// A scroll that unrolls with the title of a chapter when the main line reaches it, and goes by itself.
class ChapterOpenPanel : public Dialog {
public:
    struct Args {
        int id = 0;  // of the mission that opens the chapter
        FIELDS(id);
    };
    explicit ChapterOpenPanel(Args args);

protected:
    void initNode() override;
    void runOpenAnimation() override;

private:
    const Args m_args;
};
