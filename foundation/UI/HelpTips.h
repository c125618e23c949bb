#pragma once

#include "Dialog.h"

// An explanation beside a node. The next touch closes it. A touch outside the explanation also does what it normally
// does. If Scene::handleHelpTips() has opened the explanation, it closes when the finger is lifted or the mouse leaves
// the node.
class HelpTips : public Dialog {
public:
    struct Args {
        std::string text;  // with colour tags
        std::weak_ptr<Node> node;
        FIELDS(text);
    };
    explicit HelpTips(Args args);
    // Shows the explanation when the player taps the node, which is usually a help button (助).
    static void explainOnTap(Node& node, std::string text);

protected:
    void initNode() override;
    // Places the explanation above the node, or below it if there is too little room.
    void placeBeside(const Node* node);

private:
    Args m_args;
};
