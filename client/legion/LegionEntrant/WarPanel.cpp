/*
 * Shows the five steps of a war and swaps the stage node as the war moves on. A timer compares the
 * state each second: a change brings a new stage and a new request, while the time left is written
 * on every tick. showTime uses m_stage unchecked, so showStage has to put a stage in through
 * replaceStage before the first countDown.
 */
#include "LegionEntrant/WarPanel.h"

#include "Serialize.h"
#include "platform/Label.h"

namespace {
constexpr int kSteps = 5;  // preview, sign-up, preparation, fight, result
std::string stepName(int step) { return "step" + std::to_string(step); }
}  // namespace

WarPanel::WarPanel(Words words) : m_words(words) { fileName = "MenuScene/NodeUI/WarPanel"; }

void WarPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_words.title));
    for (int step = 1; step <= kSteps; ++step) {
        const bool isSignUp = step == static_cast<int>(KingWarBtnState::kSignUp);
        const std::string& word = Serialize::text(isSignUp ? m_words.signUp : "WarPanel_step" + std::to_string(step));
        // All three looks get the same word, since setStep only switches which of them is visible.
        for (const char* look : {".done.text", ".now.text", ".later.text"})
            need<Label>(stepName(step) + look).setString(word);
    }
}

void WarPanel::initListener() {
    observe(EntrantManager::instance());
    // Set before countDown runs below, which would otherwise take the first state for a change and
    // request twice.
    m_state = getData().getState();
    showStage();
    request();
    countDown();
    setTimer(
        1, [this] { countDown(); }, "countdown", Timer::kForever);
}

void WarPanel::countDown() {
    if (const KingWarBtnState state = getData().getState(); std::exchange(m_state, state) != state) {
        showStage();
        request();
    }
    showTime();
}

// Nobody knows it before the server has told when it opened.
void WarPanel::showTime() {
    if (getData().getStateEndTime() > 0)
        m_stage->updateLeftTime(getData().getStateLeftTime());
    else if (auto* time = m_stage->find<Label>("time"))
        time->setString("");
}

void WarPanel::setStep(KingWarBtnState now) {
    // With now at 3, steps 1 and 2 are done, 3 is current, 4 and 5 come later, and roads lead into
    // 2 and 3.
    for (int step = 1; step <= kSteps; ++step) {
        Node& node = need(stepName(step));
        node.need("done").setVisible(step < static_cast<int>(now));
        node.need("now").setVisible(step == static_cast<int>(now));
        node.need("later").setVisible(step > static_cast<int>(now));
        node.need("road").setVisible(step > 1 && step <= static_cast<int>(now));
    }
}

void WarPanel::replaceStage(std::shared_ptr<WarStageNode> stage) {
    Node& holder = need("stage");
    holder.removeAllChildren();
    m_stage = &holder.add(std::move(stage));
    m_stage->setPlacement({});
    // Otherwise the new stage would show no time until the next tick.
    showTime();
}
