#pragma once

#include "Hero/HeroManager.h"
#include "NodeView.h"

class Button;

// A list with all attributes of a hero, which can replace his card. It begins with the bonuses of his stars.
class AttrListNode : public NodeView, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
    };
    explicit AttrListNode(Args args);
    void onEnter() override;
    void setModel(int heroId);
    void refresh();
    // Switches between the node `card` of the holder and the list of attributes. The caption of the button says what
    // the next tap shows. The list is created by the first call.
    static void turnCard(AttrListNode*& list, Node& holder, const char* card, Button& button, int heroId);

    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }

protected:
    void refreshNode() override { refresh(); }

private:
    int m_heroId;
};
