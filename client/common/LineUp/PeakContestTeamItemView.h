#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "LineUp/ArenaHeroView.h"
#include "NodeView.h"

// Who knows which of several line-ups a hero follows: their editor.
class TeamOwner {
public:
    virtual int getCardTroop(int64_t uid) const = 0;  // from 1; 0: none
    virtual int getSelectTroop() const { return 0; }  // the one that is being filled
    // On its flag, in place of the number.
    virtual std::string getTroopMark(int /*troop*/) const { return {}; }

protected:
    ~TeamOwner() = default;
};

// A place for a hero in screens with several line-ups. With an owner it wears the flag of the line-up that its hero
// follows.
class PeakContestTeamItemView : public NodeView {
public:
    using Info = ArenaHeroView::Info;
    using Handler = std::function<void(const Info&)>;  // with heroId 0 for an empty place
    explicit PeakContestTeamItemView(const TeamOwner* owner = nullptr);

    void setModel(const Info& hero);
    const Info& getModel() const { return m_hero; }
    // A tap neither shrinks the place nor keeps the list around it from scrolling.
    void setSelectHandler(Handler handler);
    void showX(bool isShow);      // that a tap takes the hero out
    void setHide(bool isHidden);  // a question mark in his place
    void showGap(bool isShow);    // while it is empty: that somebody can be put there

protected:
    void initData() override;
    void refreshNode() override;

private:
    const TeamOwner* m_owner;
    Info m_hero;
    Handler m_handler;
    std::shared_ptr<ArenaHeroView> m_card;
    bool m_showsGap = false, m_isHidden = false;
};
