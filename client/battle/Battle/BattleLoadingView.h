#pragma once

#include "Dialog.h"
#include "proto/Fight.names.h"
#include "proto/type.names.h"

// Between two fights of several: it brings the next report while the field waits. The player may quit meanwhile.
class BattleLoadingView : public Dialog {
public:
    struct Args {
        // Called once, after the view has closed; null when there is no report.
        std::function<void(const msg::MSGReport* report)> finishHandler;
    };
    explicit BattleLoadingView(Args args);

    // The report, if it is there already; else it is asked for.
    void load(int64_t reportId, std::shared_ptr<const msg::MSGReport> report);
    void cancel();  // nobody waits any more

    void onEnter() override;
    void update(float dt) override;

private:
    void onGetReportDetailReply(const msg::msgs10302& reply);

    Args m_args;
    int64_t m_reportId = 0;
    std::shared_ptr<const msg::MSGReport> m_battleReport;
    bool m_isLoaded = false;
    float m_escape = 0;  // seconds since load()
};
