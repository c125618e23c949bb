#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "LineUp/ArenaHeroView.h"
#include "NodeView.h"

// The editor of several line-ups. PeakContestTeamItemView asks it to which line-up a hero belongs.
class TeamOwner {
public:
    virtual int getCardTroop(int64_t uid) const = 0;  // number of the hero's line-up, from 1; 0: none
    virtual int getSelectTroop() const { return 0; }  // the line-up that the player is editing
    // Returns the text on the line-up's flag, or "" for its number.
    virtual std::string getTroopMark(int /*troop*/) const { return {}; }

protected:
    ~TeamOwner() = default;
};

// A place for a hero in a line-up or a list. If there is an owner, the place shows the flag of the hero's line-up.
class PeakContestTeamItemView : public NodeView {
public:
    using Info = ArenaHeroView::Info;
    using Handler = std::function<void(const Info&)>;  // gets heroId 0 if the place is empty
    explicit PeakContestTeamItemView(const TeamOwner* owner = nullptr);

    void setModel(const Info& hero);
    const Info& getModel() const { return m_hero; }
    // Sets the function that is called when the player taps the place. The place doesn't shrink while it is pressed,
    // and the surrounding list can still be scrolled.
    void setSelectHandler(Handler handler);
    void showX(bool isShow);      // a mark that a tap removes the hero
    void setHide(bool isHidden);  // shows a question mark instead of the hero
    void showGap(bool isShow);    // shows a frame while the place is empty

protected:
    void initNode() override;
    void refreshNode() override;

private:
    const TeamOwner* m_owner;
    Info m_hero;
    Handler m_handler;
    std::shared_ptr<ArenaHeroView> m_card;
    bool m_showsGap = false, m_isHidden = false;
};
