#pragma once

#include <memory>
#include <typeinfo>

#include "Dialog.h"
#include "Standings/WarSteps.h"
#include "WarWeek/EntrantManager.h"
#include "WarWeek/WarStageNode.h"

// Base class for the dialogs of the weekly wars. The dialog shows a stage (WarStageNode), which depends on the phase of
// the war. Subclasses choose the stage:
//
//   void showStage() override { show<KingWarSignUpNode>(KingWarBtnState::kSignUp); }
class WarPanel : public Dialog, public EntrantObserver {
public:
    void initListener() override;

protected:
    struct Words {
        const char *title, *signUp;  // keys of texts; signUp is the name of the registration phase
    };
    explicit WarPanel(Words words);
    void initNode() override;

    virtual const WarData& getData() const = 0;
    virtual void request() = 0;  // asks the server for the current state
    virtual void showStage() = 0;
    // Marks the phase `step` in the row of phases, and shows a stage of this class unless it is already shown.
    template <class Stage, class... Args>
    void show(KingWarBtnState step, Args&&... arguments) {
        WarSteps::show(*this, static_cast<int>(step));
        if (!m_stage || typeid(*m_stage) != typeid(Stage)) replaceStage(create<Stage>(arguments...));
    }
    // Called for changes that the stages don't observe themselves.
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
