#pragma once

#include "Dialog.h"
#include "proto/Fight.names.h"
#include "proto/type.names.h"

// Shown between two fights until the next report is loaded. The buttons of the fight still work.
class BattleLoadingView : public Dialog {
public:
    struct Args {
        // Called once, when the loading has ended. `report` is null if the server has refused to send it.
        std::function<void(const msg::MSGReport* report)> finishHandler;
    };
    explicit BattleLoadingView(Args args);

    // Uses `report`, or requests the report from the server if it is null.
    void load(int64_t reportId, std::shared_ptr<const msg::MSGReport> report);
    void cancel();  // closes the view without calling finishHandler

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
