#pragma once

#include <vector>

#include "Dialog.h"
#include "Queues/HeroListManager.h"

class SwapLayer;

// Puts heroes into a queue and in order. Nothing is sent before it is saved.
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
