#pragma once

#include "Hero/HeroManager.h"
#include "NodeView.h"

class Button;

// A list of a hero's attributes for battles, which can replace his card. Above the attributes are the bonuses of his
// stars.
class AttrListNode : public NodeView, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
    };
    explicit AttrListNode(Args args);
    void onEnter() override;
    void setModel(int heroId);
    void refresh();
    // Switches between the node `card` of the holder and the list of attributes, and changes the caption of the button.
    // The list is created by the first call.
    static void turnCard(AttrListNode*& list, Node& holder, const char* card, Button& button, int heroId);

    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }

protected:
    void refreshNode() override { refresh(); }

private:
    int m_heroId;
};
