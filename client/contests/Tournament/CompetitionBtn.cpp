#include "Home/MenuButton.h"
#include "Scene.h"
#include "Tournament/CompetitionManager.h"

// The buttons of both tournaments on the home screen. A button is hidden until its tournament begins in the current
// week.
class CompetitionBtn : public MenuButton {
public:
    explicit CompetitionBtn(CompetitionType type = CompetitionType::kOwn) : m_type(type) {}

protected:
    void addCustomListener() override {
        m_isOpen = isOpen();
        setTimer(
            1,
            [this] {
                if (const bool is = isOpen(); std::exchange(m_isOpen, is) != is) refresh();
            },
            "open", Timer::kForever);
    }
    void initTap() override {
        button().onTap([this] {
            if (isPlaying()) return;
            g_scene->openDialog("Competition.CompetitionMainPanel", {{"type", static_cast<int>(m_type)}});
        });
    }
    std::optional<bool> getDefaultVisible() const override { return isOpen(); }
    // Keeps the button out of the drawer.
    int64_t getLeftTime() const override { return 0; }

private:
    bool isOpen() const { return CompetitionManager::instance().isOpen(m_type); }

    const CompetitionType m_type;
    bool m_isOpen = false;
};
REGISTER_VIEW(CompetitionBtn, "Competition.CompetitionBtn");

class CompetitionServerBtn : public CompetitionBtn {
public:
    CompetitionServerBtn() : CompetitionBtn(CompetitionType::kCross) {}
};
REGISTER_VIEW(CompetitionServerBtn, "Competition.CompetitionServerBtn");
