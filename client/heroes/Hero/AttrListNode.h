#pragma once

#include "Hero/HeroManager.h"
#include "NodeView.h"

class Button;

// All attributes of a hero, in the size of his card: what his stars give, then what he fights with.
class AttrListNode : public NodeView, public HeroObserver {
public:
    struct Args {
        int heroId = 0;
    };
    explicit AttrListNode(Args args);
    void onEnter() override;
    void setModel(int heroId);
    void refresh();
    // Shows the attributes in place of a card of the holder, or the card again; the button names what is hidden. The
    // list is made at the first call.
    static void turnCard(AttrListNode*& list, Node& holder, const char* card, Button& button, int heroId);

    void onValuesChanged(int heroId) override {
        if (heroId == m_heroId) refresh();
    }

protected:
    void refreshNode() override { refresh(); }

private:
    int m_heroId;
};
