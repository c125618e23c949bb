#pragma once

#include <memory>
#include <typeinfo>

#include "Dialog.h"
#include "Standings/WarSteps.h"
#include "WarWeek/EntrantManager.h"
#include "WarWeek/WarStageNode.h"

// Base of the panel of a war between legions. It shows the stage of the phase that the calendar gives, and changes it
// at the second; what the server tells may choose another one.
//
//   void showStage() override { show<KingWarSignUpNode>(); }
class WarPanel : public Dialog, public EntrantObserver {
public:
    void initListener() override;

protected:
    struct Words {
        const char *title, *signUp;  // keys of texts; the latter names the phase in which one takes part
    };
    explicit WarPanel(Words words);
    void initNode() override;

    virtual const WarData& getData() const = 0;
    virtual void request() = 0;  // quietly: how things stand
    virtual void showStage() = 0;
    // The stage that is there already stays.
    template <class Stage, class... Args>
    void show(KingWarBtnState step, Args&&... arguments) {
        WarSteps::show(*this, static_cast<int>(step));
        if (!m_stage || typeid(*m_stage) != typeid(Stage)) replaceStage(create<Stage>(arguments...));
    }
    // For news that no stage hears by itself.
    void refresh() {
        showStage();
        m_stage->refresh();
    }

private:
    void replaceStage(std::shared_ptr<WarStageNode> stage);
    void countDown();
    void showTime();

    const Words m_words;
    KingWarBtnState m_state = KingWarBtnState::kNotStart;
    WarStageNode* m_stage = nullptr;
};
