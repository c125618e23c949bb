#include <array>

#include "Expedition/ExpeditionEventDialog.h"
#include "Expedition/ExpeditionHeroChoosePanel.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "Item/ItemRow.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// The dialog for three kinds of events: a quiz, an offer and a cave.
class ExpeditionEventPanel : public ExpeditionEventDialog {
public:
    explicit ExpeditionEventPanel(const Args& event);
    void onQuestionEvent(const ExpeditionEventId& event) override;
    void onCaveEvent(const ExpeditionEventId& event) override {
        if (event == m_event) refresh();
    }

protected:
    void initNode() override;
    void refresh() override;
    bool staysWithoutEvent() const override { return m_isPausing; }

private:
    static constexpr int kOptions = 4;
    Node& option(int i) { return need("operation4.button" + std::to_string(i)); }
    void refreshQuiz(const ExpeditionQuiz& quiz);
    void refreshQuestion(const ExpeditionQuiz& quiz);
    void answer(int choice);
    void pause();
    void refreshOffer(const RemainsPushConfig& row);
    void refreshCave(const ExpeditionCave& cave);
    void chooseHero();
    void explore();

    const ExpEventTarget m_type;
    bool m_isAccepted = false;  // the player has accepted the quiz
    bool m_isPausing = false;   // for a second after an answer, so that the player can see the result
    int64_t m_hero = 0;
    ExpeditionHeroSlotView* m_card = nullptr;
};
REGISTER_DIALOG(ExpeditionEventPanel, "Expedition.ExpeditionEventPanel");

static ExpEventTarget typeOf(const ExpeditionEventId& id) {
    const ExpeditionEvent* event = ExpeditionManager::instance().getEvent(id);
    return event ? event->getType() : ExpEventTarget::kQuestion;
}

ExpeditionEventPanel::ExpeditionEventPanel(const Args& event) : ExpeditionEventDialog(event), m_type(typeOf(event)) {
    fileName = m_type == ExpEventTarget::kPush   ? "MenuScene/NodeUI/RuinsEventOffer"
               : m_type == ExpEventTarget::kCave ? "MenuScene/NodeUI/RuinsEventCave"
                                                 : "MenuScene/NodeUI/RuinsEvent";
}

void ExpeditionEventPanel::initNode() {
    // These nodes are hidden until the content of the event has arrived.
    hideNodeList(*m_csNode, {"jindu", "daoju1", "daoju2", "operation1", "operation2", "operation3", "operation4"});
    switch (m_type) {
        case ExpEventTarget::kPush:
            need("operation3.button1").onTap([this] {
                manager().onDialogEventRequest(m_event, false);
                close();
            });
            need("operation3.button2").onTap([this] { manager().onDialogEventRequest(m_event, true); });
            break;
        case ExpEventTarget::kCave:
            m_card = &need("daoju2.hero.card").add(create<ExpeditionHeroSlotView>());
            m_card->setPlacement({});
            need("daoju2.hero").onTap([this] { chooseHero(); });
            need("daoju2.empty").onTap([this] { chooseHero(); });
            need("operation1.go").onTap([this] { openDialog("Recruit.RecruitPanel"); });
            need("operation2").onTap([this] { explore(); });
            break;
        default:
            need("operation3.button1").onTap([this] { close(); });
            need("operation3.button2").onTap([this] {
                m_isAccepted = true;
                refresh();
            });
            for (int i = 1; i <= kOptions; ++i)
                option(i).need("text").setTouch({.onEnded = [this, i](const Touch&) { answer(i); }, .isScale = false});
    }
}

void ExpeditionEventPanel::refresh() {
    if (const auto* quiz = getContent<ExpeditionQuiz>()) refreshQuiz(*quiz);
    if (const auto* offer = getContent<ExpeditionOffer>(); offer && offer->row) refreshOffer(*offer->row);
    if (const auto* cave = getContent<ExpeditionCave>(); cave && cave->row) refreshCave(*cave);
}

// ---------------------------------------------------------------- the quiz

void ExpeditionEventPanel::refreshQuiz(const ExpeditionQuiz& quiz) {
    if (m_isPausing) return;
    const auto question = quiz.getFirstUnCompletedQuestion();
    if (!question) return close();
    const bool isOffer = quiz.isAllNewQuestions() && !m_isAccepted;
    for (const char* part : {"daoju1", "operation3"}) need(part).setVisible(isOffer);
    for (const char* part : {"jindu", "operation4"}) need(part).setVisible(!isOffer);
    need<ItemRow>("daoju1.items").show(rewardsOf(question->reward));
    constexpr float kWidth = 430, kBesideProgress = 350;
    auto& text = need<Label>("neirong1");
    text.setTextWidth(isOffer ? kWidth : kBesideProgress);
    text.setString(isOffer ? Serialize::text("Expedition_quiz") : question->question);
    if (!isOffer) refreshQuestion(quiz);
}

void ExpeditionEventPanel::refreshQuestion(const ExpeditionQuiz& quiz) {
    const int progress = quiz.getQuestionProgress();
    need<Label>("jindu.num").setString(std::to_string(progress) + "/" + std::to_string(ExpeditionQuiz::kQuestions));
    for (int i = 1; i <= ExpeditionQuiz::kQuestions; ++i) {
        const std::string step = "jindu.step" + std::to_string(i);
        need(step + ".done").setVisible(i < progress);
        need(step + ".now").setVisible(i == progress);
    }
    const RemainsQuestionBankConfig& row = *quiz.getFirstUnCompletedQuestion();
    const std::array options{row.option_1, row.option_2, row.option_3, row.option_4};
    for (int i = 1; i <= kOptions; ++i) {
        option(i).need<Button>("text").setString(options[static_cast<size_t>(i) - 1]);
        for (const char* mark : {"right", "wrong"}) option(i).need(mark).setVisible(false);
    }
}

// Shows immediately whether the answer is right. The reward follows with the server's reply.
void ExpeditionEventPanel::answer(int choice) {
    const auto* quiz = getContent<ExpeditionQuiz>();
    const auto question = quiz ? quiz->getFirstUnCompletedQuestion() : nullptr;
    if (!question || m_isPausing) return;
    const int right = question->correct_answer;
    if (right >= 1 && right <= kOptions) option(right).need("right").setVisible(true);
    if (choice != right) option(choice).need("wrong").setVisible(true);
    manager().onQuestionEventRequest(m_event, question->id, choice);
}

void ExpeditionEventPanel::onQuestionEvent(const ExpeditionEventId& event) {
    if (event == m_event) pause();
}

void ExpeditionEventPanel::pause() {
    constexpr float kPause = 1;
    m_isPausing = true;
    setTimer(kPause, [this] {
        m_isPausing = false;
        Application::instance().input().clicks().renewButtons();
        Application::instance().input().clicks().surprise();
        if (getContent<ExpeditionQuiz>())
            refresh();
        else
            close();
    });
}

// ---------------------------------------------------------------- the offer

void ExpeditionEventPanel::refreshOffer(const RemainsPushConfig& row) {
    for (const char* part : {"daoju1", "operation3"}) need(part).setVisible(true);
    need<Sprite>("eventicon").setImage(getHeroIcon(row.resource));
    need<Label>("neirong2").setString(row.desc);
    need<ItemRow>("daoju1.items").show(rewardsOf(row.reward));
    if (!row.turn_in.empty()) showPrice(need<Button>("operation3.button2"), row.turn_in.front());
}

// ---------------------------------------------------------------- the cave

void ExpeditionEventPanel::refreshCave(const ExpeditionCave& cave) {
    const bool isHermit = cave.outcome == CaveSubEvent::kRecluse;
    const int wanted = isHermit ? 0 : ExpeditionUtil::checkHeroCondition(cave.row->hero_condition);
    const ExpeditionHeroSlot* hero = manager().getSlot(m_hero);
    need<Sprite>("eventicon").setImage(getHeroIcon(cave.row->resource));
    need<Label>("neirong1").setRichText(isHermit ? Serialize::text("Expedition_hermit") : cave.row->desc);
    need("daoju1").setVisible(isHermit);
    need("operation1").setVisible(wanted > 0);
    need("daoju2").setVisible(!isHermit && wanted == 0);
    need("daoju2.empty").setVisible(!hero);
    need("daoju2.hero").setVisible(hero != nullptr);
    need("operation2").setVisible(isHermit || hero);
    need<Button>("operation2").setString(Serialize::text(isHermit ? "Expedition_takeGift" : "Expedition_explore"));
    if (hero) m_card->setModel(*hero);
    if (isHermit) need<ItemRow>("daoju1.items").show(cave.getReward());
    if (wanted > 0)
        need<Label>("operation1.tips").setString(Serialize::format("Expedition_needsHero", ItemUtil::getName(wanted)));
}

void ExpeditionEventPanel::chooseHero() {
    const auto* cave = getContent<ExpeditionCave>();
    if (!cave || !cave->row) return;
    openDialog<ExpeditionHeroChoosePanel>(
        {.list = ExpeditionUtil::filterAlive(manager().getSlotList(), cave->row->hero_condition),
         .selected = m_hero,
         .selectHandler = [this](int64_t heroUid) {
             m_hero = heroUid;
             refresh();
         }});
}

void ExpeditionEventPanel::explore() {
    const auto* cave = getContent<ExpeditionCave>();
    if (!cave) return;
    if (cave->outcome == CaveSubEvent::kRecluse) return manager().onPickupCaveRewardRequest(m_event);
    refresh();  // the chosen hero may have become a deputy
    if (!manager().getSlot(m_hero)) return g_scene->showTipByKey("Expedition_sendScout");
    manager().onCaveEventRequest(m_event, m_hero);
}
