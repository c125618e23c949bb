#include "Battle/BattleLoadingView.h"

#include "Net/Socket.h"
#include "proto/Fight.pb.h"

REGISTER_DIALOG(BattleLoadingView, "Battle.BattleLoadingView");

BattleLoadingView::BattleLoadingView(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/BattleLoad";
    noMask = true;  // the player can still press the buttons of the fight
}

void BattleLoadingView::load(int64_t reportId, std::shared_ptr<const msg::MSGReport> report) {
    m_reportId = reportId;
    m_battleReport = std::move(report);
    m_isLoaded = m_battleReport != nullptr;
    m_escape = 0;
    if (m_isLoaded) return;
    msg::msgc10302 request;
    request.set_report_id(reportId);
    Socket::instance().send(request);
}

void BattleLoadingView::cancel() {
    m_args.finishHandler = nullptr;
    if (isRunning()) close();
}

void BattleLoadingView::onEnter() {
    Dialog::onEnter();
    listen(&BattleLoadingView::onGetReportDetailReply);
    scheduleUpdate();
}

// Other features request reports too. This function ignores reports with another id, but treats every error as the
// reply to its own request.
void BattleLoadingView::onGetReportDetailReply(const msg::msgs10302& reply) {
    if (m_reportId <= 0 || m_isLoaded) return;
    if (reply.err_code() == 0) {
        if (reply.report().id() != m_reportId) return;
        m_battleReport = std::make_shared<const msg::MSGReport>(reply.report());
    }
    m_isLoaded = true;
}

void BattleLoadingView::update(float dt) {
    Dialog::update(dt);
    constexpr float kShortest = 2;  // seconds; a short pause between two fights
    if (m_reportId <= 0 || isClosing()) return;
    m_escape += dt;
    if (!m_isLoaded || m_escape <= kShortest) return;
    const auto handler = std::exchange(m_args.finishHandler, nullptr);
    close();
    if (handler) handler(m_battleReport.get());
}
