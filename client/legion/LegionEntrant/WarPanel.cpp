#include "LegionEntrant/WarPanel.h"

#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/PlayerPictures.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

namespace {
constexpr int kSteps = 5;  // preview, sign-up, preparation, fight, result
std::string stepName(int step) { return "step" + std::to_string(step); }
}  // namespace

void WarStageNode::refreshNode() {
    observe(EntrantManager::instance());
    refresh();
}

void WarStageNode::updateLeftTime(int64_t seconds) {
    if (auto* time = find<Label>("time")) time->setString(formatDTime(Serialize::text("WarPanel_time"), seconds));
}

void WarStageNode::showWinners(const std::vector<WarWinner>& winners) {
    for (size_t place = 0; place < 3; ++place) {
        Node& stand = need("place" + std::to_string(place + 1));
        const WarWinner* winner = place < winners.size() && !winners[place].name.empty() ? &winners[place] : nullptr;
        stand.need("figure").setVisible(winner);
        stand.need("plate").setVisible(winner);
        stand.need("empty").setVisible(!winner);
        if (!winner) continue;
        auto& figure = stand.need<Sprite>("figure");
        setPlayerFeltNodeResource(figure, winner->icon);
        figure.setMissing(
            Theme::heroCard(winner->name, 7 - static_cast<int>(place), Theme::Country::None, figure.getContentSize()));
        auto& title = stand.need<Label>("plate.name");
        title.setString(winner->title);
        ViewUtil::shrinkToWidth(title, stand.need("plate").getContentSize().width - 16);
    }
}

WarPanel::WarPanel(Words words) : m_words(words) { fileName = "MenuScene/NodeUI/WarPanel"; }

void WarPanel::initNode() {
    m_csNode->need<Label>("title").setString(Serialize::text(m_words.title));
    for (int step = 1; step <= kSteps; ++step) {
        const bool isSignUp = step == static_cast<int>(KingWarBtnState::kSignUp);
        const std::string& word = Serialize::text(isSignUp ? m_words.signUp : "WarPanel_step" + std::to_string(step));
        for (const char* look : {".done.text", ".now.text", ".later.text"})
            m_csNode->need<Label>(stepName(step) + look).setString(word);
    }
}

void WarPanel::onEnter() {
    Dialog::onEnter();
    observe(EntrantManager::instance());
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
    for (int step = 1; step <= kSteps; ++step) {
        Node& node = m_csNode->need(stepName(step));
        node.need("done").setVisible(step < static_cast<int>(now));
        node.need("now").setVisible(step == static_cast<int>(now));
        node.need("later").setVisible(step > static_cast<int>(now));
        node.need("road").setVisible(step > 1 && step <= static_cast<int>(now));
    }
}

void WarPanel::replaceStage(std::shared_ptr<WarStageNode> stage) {
    Node& holder = m_csNode->need("stage");
    holder.removeAllChildren();
    m_stage = &holder.add(std::move(stage));
    m_stage->setPlacement({});
    showTime();
}
