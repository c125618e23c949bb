#pragma once

#include <functional>
#include <vector>

#include "Dialog.h"
#include "Recruit/RecruitManager.h"

inline constexpr Event<> recruit_end{"recruit_end"};  // the cards have disappeared
// Sent with false when RecruitView opens, and with true when it closes. Nothing listens to this event yet.
inline constexpr Event<bool> guide_finger_visible{"guide_finger_visible"};

// Shows the heroes that the player has recruited or won. Several heroes appear as cards, a single one as a large
// figure. A touch speeds this up.
class RecruitView : public Dialog {
public:
    struct Args {
        // After a special draw, the fragments for heroes whom the player already owned fly to this point on the screen.
        std::optional<Vec> particle;
        std::function<void()> particleFinishHandler;
    };
    explicit RecruitView(Args args);
    void onExit() override;
    void setContentSize(Size size) override;

    void showExtractEffect(std::vector<HeroCard> heroes, ExtractType type);
    void showObtainEffect(const HeroCard& hero);
    void setFinishHandler(std::function<void()> handler) { m_onFinish = std::move(handler); }

protected:
    void initNode() override;
    void runOpenAnimation() override { onOpen(); }
    void runCloseAnimation() override { removeFromParent(); }

private:
    void fitTable();
    Node& addCard(const HeroCard& hero, Vec place);
    Node& addHero(const HeroCard& hero);
    void presentBest();
    Vec placeOf(size_t index) const;
    void startDealing(float speed);
    void dealFrom(size_t first, size_t last, float speed);
    void deal(size_t index);
    void hurry();
    void finish(float time);
    void flyPieces();
    void end();

    Args m_args;
    std::function<void()> m_onFinish;
    std::vector<HeroCard> m_heroes;
    Node* m_table = nullptr;  // the cards lie on it
    std::vector<Node*> m_cards;
    std::optional<ExtractType> m_type;  // empty for a hero who wasn't recruited, but won
    bool m_isDealing = false, m_isHurried = false, m_isFinishing = false;
};
