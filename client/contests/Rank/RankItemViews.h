#pragma once

#include <memory>

#include "NodeView.h"
#include "Rank/RankType.h"
#include "proto/Rank.pb.h"

// A lord's row on a board: his place, his office, his legion. Boards that go by something else derive from it.
class RankOfficeItemView : public NodeView {
public:
    RankOfficeItemView() { fileName = "MenuScene/NodeUI/RankingListOfficeItem"; }
    void setModel(const msg::msgrankrank& record, int place);
    void showMine(const msg::msgrankrank& record, int place);  // the player's own row; place 0: none

protected:
    void initData() override;
    virtual void refreshInfo(const msg::msgrankrank& record);
    virtual void refreshLevelInfo(const msg::msgrankrank& record);
    virtual void onViewClick();

private:
    msg::msgrankrank m_record;
};

class RankLevelItemView : public RankOfficeItemView {
protected:
    void refreshLevelInfo(const msg::msgrankrank& record) override;
};

class RankOverlordItemView : public RankOfficeItemView {
protected:
    void refreshLevelInfo(const msg::msgrankrank& record) override;
};

class RankFamilyItemView : public RankOfficeItemView {
public:
    RankFamilyItemView() { fileName = "MenuScene/NodeUI/RankingListFamilyItem"; }

protected:
    void refreshInfo(const msg::msgrankrank& record) override;
    void onViewClick() override {}
};

std::shared_ptr<RankOfficeItemView> createRankItem(RankType type);
// The player's own, while the server hasn't told it or he isn't on the board.
msg::msgrankrank ownRankRecord(RankType type);
