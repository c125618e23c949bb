/*
 * Runs the exchange of two rows as a small state machine around m_chosen and m_isActive. choose()
 * is the only function that changes the two after init(), and it updates the marks of all rows to
 * match. A tap on a frame chooses the first row, a tap on that row again cancels the choice, and a
 * tap on an arrow in another row calls swapWith(). The rows are raw pointers, so their nodes must
 * outlive the use of this object.
 */
#include "LineUp/TeamExchange.h"

#include "AudioEngineEx.h"
#include "platform/Action.h"
#include "platform/Palette.h"

void TeamExchange::init(std::vector<Node*> rows, Handler onSwap) {
    m_rows = std::move(rows);
    m_onSwap = std::move(onSwap);
    for (int i = 0; i < static_cast<int>(m_rows.size()); ++i) {
        Node& marks = m_rows[static_cast<size_t>(i)]->need("exchange");
        marks.need("frame").onTap([this, i] { choose(i, true); });
        marks.need("chosen").setColor(Palette::gold);
        marks.need("chosen").onTap([this] { start(); });
        marks.need("arrow").onTap([this, i] { swapWith(i); });
        marks.need("arrow").need("swap").runAction(repeatForever(
            sequence(moveBy(0.5f, {0, 3}).eased(Ease::SineInOut), moveBy(0.5f, {0, -3}).eased(Ease::SineInOut))));
    }
    // Puts the marks into the inactive state, whatever the layout shows at first.
    stop();
}

void TeamExchange::choose(int row, bool isActive) {
    m_chosen = row;
    m_isActive = isActive;
    for (int i = 0; i < static_cast<int>(m_rows.size()); ++i) {
        Node& place = *m_rows[static_cast<size_t>(i)];
        Node& marks = place.need("exchange");
        // With three rows, choose(1, true) shows `chosen` in row 1, and the cover and arrow in
        // rows 0 and 2. With row -1 no row can swap, and all show their frames instead.
        const bool canSwap = isActive && row >= 0 && row != i;
        marks.setVisible(isActive);
        marks.need("frame").setVisible(row < 0);
        marks.need("chosen").setVisible(row == i);
        marks.need("cover").setVisible(canSwap);
        marks.need("arrow").setVisible(canSwap);
        for (const char* mark : {"flag", "num"}) {
            // Uses find(), because a row may lack these children.
            if (Node* node = place.find(mark)) node->setVisible(!canSwap);
        }
    }
}

void TeamExchange::swapWith(int row) {
    if (m_chosen < 0) return;
    // Copied before start(), which sets m_chosen back to -1.
    const auto one = static_cast<size_t>(m_chosen), other = static_cast<size_t>(row);
    start();
    // The caller updates the rows before the animation starts, so each team that moves below
    // already shows its new heroes.
    m_onSwap(one, other);
    AudioEngineEx::playEffect("SwitchTeam.mp3");
    const auto run = [](Node& from, Node& to) {
        Node& men = to.need("team");
        const Vec rest = men.getPlacedPosition();
        men.stopAllActions();
        // Starts the team at the row it came from and lets it slide to its own place. If `from` is
        // 100 higher than `to` in the parent's coordinates, the team starts 100 above its rest
        // position.
        men.setPosition(rest + men.getParent()->wayBetween(to.convertToWorldSpace({}), from.convertToWorldSpace({})));
        men.runAction(moveTo(0.2f, rest).eased(Ease::SineInOut));
    };
    run(*m_rows[one], *m_rows[other]);
    run(*m_rows[other], *m_rows[one]);
}
