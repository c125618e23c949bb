#pragma once

#include "WarMap/WarMap.h"
#include "WarWeek/WarStageNode.h"

class ResponseWarData;
class ResponseWarPanel;

// The stages of a war for which the members of a legion sign it up. The panel redraws them.
class ResponseWarStage : public WarStageNode {
public:
    explicit ResponseWarStage(ResponseWarPanel& panel) : m_panel(panel) {}

protected:
    const ResponseWarData& data() const;
    std::string getColor(int64_t legionId) const;  // on the war's map
    std::string getOwnColor() const;
    ResponseWarPanel& m_panel;
};

// ---------------------------------------------------------------- before the fighting, at the capital

class LegionWarSignUpStage : public ResponseWarStage {
public:
    void refresh() override;

protected:
    struct Words {                     // keys of texts
        const char* time = nullptr;    // what the countdown is for
        const char* status = nullptr;  // without something to do
    };
    LegionWarSignUpStage(ResponseWarPanel& panel, Words words);

private:
    void showCompanies(int count);
    const Words m_words;
};

// Between two wars: on which days they are fought.
class LegionWarBeforeNode : public LegionWarSignUpStage {
public:
    explicit LegionWarBeforeNode(ResponseWarPanel& panel) : LegionWarSignUpStage(panel, {}) {}
    void refresh() override;
};

class LegionWarPreviewNode : public LegionWarSignUpStage {
public:
    explicit LegionWarPreviewNode(ResponseWarPanel& panel)
        : LegionWarSignUpStage(panel, {.time = "LegionWar_previewTime"}) {}
};

// Each member who responds brings a company.
class LegionWarResponseNode : public LegionWarSignUpStage {
public:
    explicit LegionWarResponseNode(ResponseWarPanel& panel)
        : LegionWarSignUpStage(panel, {.time = "LegionWar_responseTime", .status = "LegionWar_signedUp"}) {}
    void refresh() override;

protected:
    void initNode() override;
};

class LegionWarNotSignUpNode : public LegionWarSignUpStage {
public:
    explicit LegionWarNotSignUpNode(ResponseWarPanel& panel)
        : LegionWarSignUpStage(panel, {.status = "LegionWar_notSignedUp"}) {}
};

// The server looks for opponents; nobody says when it has found them, so it is asked once a minute.
class LegionWarGroupNode : public LegionWarSignUpStage {
public:
    explicit LegionWarGroupNode(ResponseWarPanel& panel);
    void updateLeftTime(int64_t seconds) override;

private:
    int64_t m_lastReqTime;
};

// ---------------------------------------------------------------- against whom

class LegionWarPrepareNode : public ResponseWarStage {
public:
    explicit LegionWarPrepareNode(ResponseWarPanel& panel) : ResponseWarStage(panel) {
        fileName = "MenuScene/NodeUI/LegionWarGroup";
    }
    void refresh() override;
};

// From here the player goes to the map.
class LegionWarFightNode : public LegionWarPrepareNode, public WarMapObserver {
public:
    using LegionWarPrepareNode::LegionWarPrepareNode;
    void onGetMapInfoFail(int errorCode) override;

protected:
    void initNode() override;
    void refreshNode() override;
};

// ---------------------------------------------------------------- who has won

class LegionWarResultNode : public ResponseWarStage {
public:
    explicit LegionWarResultNode(ResponseWarPanel& panel);
    void refresh() override;

protected:
    void initNode() override;
};
