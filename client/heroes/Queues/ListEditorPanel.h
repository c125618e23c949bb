#pragma once

#include <vector>

#include "Dialog.h"
#include "Queues/HeroListManager.h"

class SwapLayer;

// Changes the heroes of a queue and their order. The changes are sent when the player saves them.
class ListEditorPanel : public Dialog, public HeroListObserver {
public:
    static constexpr int kMaxHeroCountInQueue = 30;
    struct Args {
        int index = 1;
        FIELDS(index);
    };
    explicit ListEditorPanel(Args args);
    void onEditList(int index) override;

protected:
    void initNode() override;

private:
    void addHero(int heroId);
    void removeHero(int heroId);
    void save();
    void rename();
    void scroll(float way);
    void showHero(int heroId);
    void refreshOthers();

    Args m_args;
    std::vector<int> m_heroes;
    SwapLayer* m_queue = nullptr;
    bool m_isSaving = false;
};
