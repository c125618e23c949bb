#pragma once

#include "View.h"

class Label;
class Texture;

// Under a troop on the open world: when it arrives. Its colour says whom that concerns.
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
