#pragma once

#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeUI.h"
#include "Rank/RankManager.h"

// The player's legion: how it stands, and a page for each of its matters. The pages are the views that
// FamilyInfoTabNode names in its .cpp, 868 x 316 below the header or 868 x 432 in its place; they ask FamilyManager for
// what they show.
class FamilyInfoTabNode : public NodeUI, public FamilyObserver, public FamilyBuildObserver, public RankObserver {
public:
    struct Args {
        std::string tab;  // member, build, shop, active, junxian, neiwu or keji
    };
    explicit FamilyInfoTabNode(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/Family"; }

    void onExit() override;

protected:
    void initNode() override;
    void initListener() override;
    void onAddTabNode(Node& page, const std::string&) override { page.setPlacement({.bottom = 14}); }

private:
    bool choose(const std::string& tab);
    void refresh();
    void announceBoss();
    void onMyFamilyChange() override { refresh(); }
    void onGetFamilyBuildInfo() override { refresh(); }
    void onGetRankInfo(const RankBoard& board) override;

    const Args m_args;
    bool m_hasHeader = true;  // above the page that is open
    int m_rank = 0;           // among all legions; 0: none is known
};
