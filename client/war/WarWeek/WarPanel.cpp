#include "WarWeek/WarPanel.h"

#include "Serialize.h"
#include "Standings/WarSteps.h"
#include "platform/Label.h"

WarPanel::WarPanel(Words words) : m_words(words) { fileName = "MenuScene/NodeUI/WarPanel"; }

void WarPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_words.title));
    std::vector<std::string> words;
    for (int step = 1; step <= static_cast<int>(KingWarBtnState::kEnd); ++step) {
        const bool isSignUp = step == static_cast<int>(KingWarBtnState::kSignUp);
        words.push_back(Serialize::text(isSignUp ? m_words.signUp : "WarPanel_step" + std::to_string(step)));
    }
    WarSteps::name(*this, words);
}

void WarPanel::initListener() {
    observe(EntrantManager::instance());
    m_state = getData().getState();
    showStage();
    request();
    countDown();
    setTimer(1, [this] { countDown(); }, "countdown", Timer::kForever);
}

void WarPanel::countDown() {
    if (const KingWarBtnState state = getData().getState(); std::exchange(m_state, state) != state) {
        showStage();
        request();
    }
    showTime();
}

// The end of the phase is unknown until the game server has sent its opening date.
void WarPanel::showTime() {
    if (getData().getStateEndTime() > 0)
        m_stage->updateLeftTime(getData().getStateLeftTime());
    else if (auto* time = m_stage->find<Label>("time"))
        time->setString("");
}

void WarPanel::replaceStage(std::shared_ptr<WarStageNode> stage) {
    Node& holder = need("stage");
    holder.removeAllChildren();
    m_stage = &holder.add(std::move(stage));
    m_stage->setPlacement({});
    showTime();
}
