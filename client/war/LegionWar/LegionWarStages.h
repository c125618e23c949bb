#pragma once

#include "WarMap/WarMap.h"
#include "WarWeek/WarStageNode.h"

class ResponseWarData;
class ResponseWarPanel;

// Base class for the stages of the legion war and the rescue war. Their dialog refreshes them when the data has
// changed.
class ResponseWarStage : public WarStageNode {
public:
    explicit ResponseWarStage(ResponseWarPanel& panel) : m_panel(panel) {}

protected:
    const ResponseWarData& data() const;
    std::string getColor(int64_t legionId) const;  // the legion's colour on the map of the war
    std::string getOwnColor() const;
    ResponseWarPanel& m_panel;
};

// ---------------------------------------------------------------- before the fights

class LegionWarSignUpStage : public ResponseWarStage {
public:
    void refresh() override;

protected:
    struct Words {                     // keys of texts
        const char* time = nullptr;    // caption of the countdown; null hides the countdown
        const char* status = nullptr;  // status text, or null
    };
    LegionWarSignUpStage(ResponseWarPanel& panel, Words words);

private:
    void showCompanies(int count);
    const Words m_words;
};

// Between two wars: shows the days of the week on which the war takes place.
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

// The registration. The picture shows how many responses are still missing.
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

// The server is choosing the opponents. The client asks for the result once a minute.
class LegionWarGroupNode : public LegionWarSignUpStage {
public:
    explicit LegionWarGroupNode(ResponseWarPanel& panel);
    void updateLeftTime(int64_t seconds) override;

private:
    int64_t m_lastReqTime;
};

// ---------------------------------------------------------------- the opponents

class LegionWarPrepareNode : public ResponseWarStage {
public:
    explicit LegionWarPrepareNode(ResponseWarPanel& panel) : ResponseWarStage(panel) {
        fileName = "MenuScene/NodeUI/LegionWarGroup";
    }
    void refresh() override;
};

// During the fights, a button leads to the map.
class LegionWarFightNode : public LegionWarPrepareNode, public WarMapObserver {
public:
    using LegionWarPrepareNode::LegionWarPrepareNode;
    void onGetMapInfoFail(int errorCode) override;

protected:
    void initNode() override;
    void refreshNode() override;
};

// ---------------------------------------------------------------- the winners

class LegionWarResultNode : public ResponseWarStage {
public:
    explicit LegionWarResultNode(ResponseWarPanel& panel);
    void refresh() override;

protected:
    void initNode() override;
};
