/*
 * Measures a frame of 2000 moving sprites and 200 resting labels, drawn by the game's nodes,
 * against the same number of rectangles drawn with SDL. Both sides count their own steps and
 * compute places with the same functions. The game's scene comes first, because the size of its
 * first label is needed to build the SDL side.
 */
#include <SDL.h>

#include <memory>
#include <vector>

#include "Bench.h"
#include "platform/Application.h"
#include "platform/Label.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"

namespace {
// The benchmark's name repeats these numbers.
constexpr int kSprites = 2000, kLabels = 200;

// The factors 37 and 17 scatter the sprites, and each step moves them by one unit until the
// remainder wraps to 0. Sprite 30 at step 5 gets x = 1115 % 940 = 175 and y = 515 % 520 = 515.
Vec placeOf(int sprite, int step) {
    return {static_cast<float>((sprite * 37 + step) % 940), static_cast<float>((sprite * 17 + step) % 520)};
}
// Ten labels form a row, so label 23 is at x = 270 and y = 50.
Vec placeOfLabel(int label) { return {static_cast<float>(label % 10) * 90, static_cast<float>(label / 10) * 25}; }

class Scenery {
public:
    Scenery() {
        // All sprites share this one texture of 8 * 8 pixels with 4 bytes each, as all squares of
        // BareScenery share m_square.
        const auto texture = std::make_shared<Texture>(
            [](float) { return Pixels{8, 8, std::vector<uint8_t>(8 * 8 * 4, 200)}; }, Size{8, 8});
        for (int i = 0; i < kSprites; ++i) m_sprites.push_back(&m_scene->add(std::make_shared<Sprite>(texture)));
        for (int i = 0; i < kLabels; ++i) {
            m_labels.push_back(&m_scene->add(std::make_shared<Label>("战力 " + std::to_string(1000 + i))));
            m_labels.back()->setPosition(placeOfLabel(i));
        }
    }
    void draw() {
        Renderer& renderer = *Application::instance().renderer();
        ++m_step;
        // Every sprite gets a new place in each frame, so no picture equals the one before it.
        for (int i = 0; i < kSprites; ++i) m_sprites[static_cast<size_t>(i)]->setPosition(placeOf(i, m_step));
        const float s = renderer.scale();
        renderer.begin();
        m_scene->visit(renderer, {{s, 0, 0, -s, 0, static_cast<float>(renderer.height())}});
        renderer.end();
    }
    // One label can stand for all, since each text has the same length: the numbers run from 1000
    // to 1199.
    Size labelSize() const { return m_labels.front()->getContentSize(); }

private:
    std::shared_ptr<Node> m_scene = std::make_shared<Node>();
    std::vector<Node*> m_sprites, m_labels;
    int m_step = 0;
};

// Like Scenery, but drawn with SDL alone. Each sprite and each label is a plain rectangle as large as the original.
class BareScenery {
public:
    BareScenery(int width, int height, Size labelSize) : m_scale(static_cast<float>(height) / 540), m_label(labelSize) {
        m_surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
        m_renderer = SDL_CreateSoftwareRenderer(m_surface);
        m_square = texture(8, 8);
        // The texts of the labels all differ, so each rectangle gets a texture of its own too. SDL
        // then has to change textures between labels here as well.
        for (int i = 0; i < kLabels; ++i)
            m_labels.push_back(
                texture(static_cast<int>(m_label.width * m_scale), static_cast<int>(m_label.height * m_scale)));
    }
    void draw() {
        ++m_step;
        SDL_SetRenderDrawColor(m_renderer, 14, 11, 10, 255);
        SDL_RenderClear(m_renderer);
        for (int i = 0; i < kSprites; ++i) copy(m_square, placeOf(i, m_step), {8, 8});
        for (int i = 0; i < kLabels; ++i) copy(m_labels[static_cast<size_t>(i)], placeOfLabel(i), m_label);
        SDL_RenderPresent(m_renderer);
    }

private:
    // Needs m_renderer, so the constructor may call this only after creating it. The texture has
    // its own copy of the pixels, and the surface can be freed at once.
    SDL_Texture* texture(int width, int height) {
        SDL_Surface* pixels = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
        SDL_FillRect(pixels, nullptr, 0x80C0C0C0);
        SDL_Texture* made = SDL_CreateTextureFromSurface(m_renderer, pixels);
        SDL_SetTextureBlendMode(made, SDL_BLENDMODE_BLEND);
        SDL_FreeSurface(pixels);
        return made;
    }
    // Takes place and size in units of the 540 high screen. At a scale of 2, a square of 8 units
    // covers 16 pixels.
    void copy(SDL_Texture* texture, Vec place, Size size) {
        const SDL_FRect target{place.x * m_scale, place.y * m_scale, size.width * m_scale, size.height * m_scale};
        SDL_RenderCopyF(m_renderer, texture, nullptr, &target);
    }

    SDL_Surface* m_surface;
    SDL_Renderer* m_renderer;
    SDL_Texture* m_square;
    std::vector<SDL_Texture*> m_labels;
    float m_scale;
    Size m_label;
    int m_step = 0;
};
}  // namespace

BENCH(frameOfSpritesAndLabels) {
    const Renderer& renderer = *Application::instance().renderer();
    auto scenery = std::make_shared<Scenery>();
    scenery->draw();
    auto bare = std::make_shared<BareScenery>(renderer.width(), renderer.height(), scenery->labelSize());
    return {.name = "a frame of 2000 sprites and 200 labels",
            .limit = 1.25,
            .ours = [scenery] { scenery->draw(); },
            .bare = [bare] { bare->draw(); }};
}
