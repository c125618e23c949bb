/*
 * Measures a frame of 192 animated soldiers, drawn by the game's nodes and renderer, against as
 * many plain rectangles drawn with SDL alone. Both sides take their places from one function and
 * draw in a loop of their own, outside the game's frame. The game's army is built first, because
 * the size of its first soldier sets the size of the rectangles.
 */
#include <SDL.h>

#include <memory>
#include <vector>

#include "Bench.h"
#include "platform/Application.h"
#include "platform/Renderer.h"
#include "platform/Skeleton.h"

namespace {
// The product 12 * 16 = 192 is also written out in the benchmark's name, so both must change
// together.
constexpr int kTroops = 12, kMen = 16;
constexpr float kScale = 0.7f;

// Troops stand in rows of six, and the men of a troop in rows of four. The integer divisions pick
// the row: troop 7, man 5 gets x = 80 + 140 + 14 = 234 and y = 120 + 180 + 16 = 316.
Vec placeOf(int troop, int man) {
    return {static_cast<float>(80 + troop % 6 * 140 + man % 4 * 14),
            static_cast<float>(120 + troop / 6 * 180 + man / 4 * 16)};
}

// The soldiers of a full battle, but without the game around them.
class Army {
public:
    Army() {
        for (int troop = 0; troop < kTroops; ++troop) {
            for (int man = 0; man < kMen; ++man) {
                auto& soldier = m_field->add(std::make_shared<Skeleton>(troop % 2 ? "BuBing1" : "GongBing1"));
                // The second half of the troops faces the other way. BareArmy flips the same half.
                soldier.setMirrored(troop >= kTroops / 2);
                soldier.play("Move", true);
                soldier.setScale(kScale);
                soldier.setPosition(placeOf(troop, man));
                m_men.push_back(&soldier);
            }
        }
    }
    void draw() {
        for (Skeleton* man : m_men) man->update(1 / 60.f);
        Renderer& renderer = *Application::instance().renderer();
        const float s = renderer.scale();
        renderer.redraw();  // draws the army even if nobody has moved by a whole pixel
        renderer.begin();
        // The matrix scales by s and turns the y axis round, so y = 0 lies at the bottom edge and
        // larger values lie higher.
        m_field->visit(renderer, {{s, 0, 0, -s, 0, static_cast<float>(renderer.height())}});
        renderer.end();
    }
    Size manSize() const { return m_men.front()->getContentSize(); }

private:
    std::shared_ptr<Node> m_field = std::make_shared<Node>();
    std::vector<Skeleton*> m_men;
};

// Draws the same number of soldiers as Army, but only with SDL.
class BareArmy {
public:
    // Places are given for a screen 540 units high, so a height of 1080 gives a scale of 2.
    BareArmy(int width, int height, Size man) : m_scale(static_cast<float>(height) / 540), m_man(man) {
        SDL_Surface* screen = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
        // The renderer draws into the surface's pixels, so the surface must live as long as the
        // renderer.
        m_renderer = SDL_CreateSoftwareRenderer(screen);
        SDL_Surface* pixels =
            SDL_CreateRGBSurfaceWithFormat(0, static_cast<int>(man.width * m_scale),
                                           static_cast<int>(man.height * m_scale), 32, SDL_PIXELFORMAT_ARGB8888);
        // In ARGB8888 this is a grey with alpha 128, so SDL must blend each pixel with the one
        // below it.
        SDL_FillRect(pixels, nullptr, 0x80C0C0C0);
        m_picture = SDL_CreateTextureFromSurface(m_renderer, pixels);
        SDL_SetTextureBlendMode(m_picture, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(m_picture, SDL_ScaleModeLinear);
        SDL_FreeSurface(pixels);
    }
    void draw() {
        SDL_SetRenderDrawColor(m_renderer, 14, 11, 10, 255);
        SDL_RenderClear(m_renderer);
        for (int i = 0; i < kTroops * kMen; ++i) {
            const Vec place = placeOf(i / kMen, i % kMen) * m_scale;
            const float scale = kScale * m_scale;
            const SDL_FRect target{place.x, place.y, m_man.width * scale, m_man.height * scale};
            SDL_RenderCopyExF(m_renderer, m_picture, nullptr, &target, 0, nullptr,
                              i < kTroops * kMen / 2 ? SDL_FLIP_NONE : SDL_FLIP_HORIZONTAL);
        }
        SDL_RenderPresent(m_renderer);
    }

private:
    SDL_Renderer* m_renderer;
    SDL_Texture* m_picture;
    float m_scale;
    Size m_man;
};
}  // namespace

BENCH(frameOfAnArmy) {
    const Renderer& renderer = *Application::instance().renderer();
    auto army = std::make_shared<Army>();
    // The work of a first frame is done here, before anything is measured.
    army->draw();
    auto bare = std::make_shared<BareArmy>(renderer.width(), renderer.height(), army->manSize());
    return {.name = "a frame of 192 soldiers",
            .limit = 1.25,
            .ours = [army] { army->draw(); },
            .bare = [bare] { bare->draw(); }};
}
