#pragma once

#include <memory>

#include "NodeView.h"
#include "proto/Rank.pb.h"
#include "shared/contests/RankType.h"

// A lord's row in a ranking: his rank, his office and his legion. The rows of the other rankings derive from this
// class.
class RankOfficeItemView : public NodeView {
public:
    RankOfficeItemView() { fileName = "MenuScene/NodeUI/RankingListOfficeItem"; }
    void setModel(const msg::msgrankrank& record, int place);
    void showMine(const msg::msgrankrank& record, int place);  // the player's or his legion's row; place 0: no rank

protected:
    void initNode() override;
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
// Returns the player's own row, or that of his legion, from local data.
msg::msgrankrank ownRankRecord(RankType type);
