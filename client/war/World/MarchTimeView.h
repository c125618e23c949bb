#pragma once

#include "View.h"

class Label;
class Texture;

// The remaining time beside a march on the world map. It is green for the player's marches and red for enemies who
// march to his city.
class MarchTimeView : public View {
public:
    explicit MarchTimeView(int64_t march) : m_march(march) {}
    void init() override;
    void onEnter() override { refresh(); }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    void refresh();

    const int64_t m_march;
    Label* m_time = nullptr;
    std::shared_ptr<Texture> m_ground;
};
