#pragma once

#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeUI.h"
#include "Rank/RankManager.h"

// The player's legion: a header with its data, and a tab for each page. The pages are separate views, which the table
// in the .cpp file lists. A page is 868 x 316 with the header and 868 x 432 without it.
class FamilyInfoTabNode : public NodeUI, public FamilyObserver, public FamilyBuildObserver, public RankObserver {
public:
    struct Args {
        std::string tab;  // tab to open first: member, build, shop, active, junxian, neiwu or keji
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
    bool m_hasHeader = true;  // the open page has the header above it
    int m_rank = 0;           // the legion's rank on this server; 0: unknown or not in the ranking
};
