#pragma once

#include "Dialog.h"

// A text beside the node that it explains, kept on the screen. The next touch closes it. Beside the words it also
// does what it would have done without them.
class HelpTips : public Dialog {
public:
    struct Args {
        std::string text;  // with colour tags
        std::weak_ptr<Node> node;
        FIELDS(text);
    };
    explicit HelpTips(Args args);
    // A tap on the node, most often a question mark, explains it.
    static void explainOnTap(Node& node, std::string text);

protected:
    void initNode() override;
    // Puts the layout beside the node, above it if there is room.
    void placeBeside(const Node* node);

private:
    Args m_args;
};
