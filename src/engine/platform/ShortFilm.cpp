#include "engine/platform/ShortFilm.h"

#include <cmath>

#include "engine/platform/DeviceLayer.h"

namespace {
constexpr double k_length = 5;

class Film : public DeviceView {
public:
    TaskSource<> end;

    bool IsModal() const override { return true; }
    bool Update() override {
        if (Age() < k_length) return true;
        end.Set();
        return false;
    }
    void Draw(DeviceCanvas& canvas) override {
        float time = float(Age());
        canvas.Fill(HexColor(0x0b2f4a), HexColor(0x1b7a7c));
        Disc(canvas, {360, 190}, 92, HexColor(0xfff3d9, 0.12f));
        Disc(canvas, {360, 190}, 70, HexColor(0xfff3d9));
        Disc(canvas, {340, 206}, 15, HexColor(0xf0dcb4));
        Disc(canvas, {384, 172}, 22, HexColor(0xf0dcb4));
        for (int i = 0; i < 8; ++i) {
            float size = 0.6f + 0.12f * float(i);  // nearest last
            Vector2 start{float(i * 523 % 1180) - 600, float(i * 307 % 460) - 330};
            Vector2 sway{16 * std::sin(0.9f * time + 2.f * float(i)), 0};
            Lantern(canvas, start + Vector2{14, 36} * (time * size) + sway, size);
        }
        canvas.Box({-2000, -2000, 4000, 1730}, 0, HexColor(0x0d4450));
        TextStyle style;
        style.size = 26;
        canvas.Text(
            TextLayout("Your reward comes in " + std::to_string(int(std::ceil(k_length - Age()))), style),
            {0, -318});
    }

private:
    static void Lantern(DeviceCanvas& canvas, Vector2 middle, float size) {
        auto box = [&](float width, float height, float up, float radius, uint32_t color) {
            canvas.Box({middle.x - width * size / 2, middle.y + (up - height / 2) * size, width * size,
                        height * size},
                       radius * size, HexColor(color));
        };
        for (int ring = 1; ring <= 7; ++ring)
            Disc(canvas, middle, 16 * size * float(ring), HexColor(0xffc24a, 0.045f));
        box(46, 54, 0, 20, 0xf59a2e);
        box(30, 54, 0, 15, 0xffbe4d);
        box(12, 54, 0, 6, 0xffe9a8);
        box(28, 7, 27, 3, 0xc8414f);
        box(28, 7, -27, 3, 0xc8414f);
        box(3, 16, -38, 1, 0xc8414f);
    }
    static void Disc(DeviceCanvas& canvas, Vector2 middle, float radius, Color color) {
        canvas.Box({middle.x - radius, middle.y - radius, 2 * radius, 2 * radius}, radius, color);
    }
};
}  // namespace

Task<> PlayShortFilm() {
    auto film = Make<Film>();
    DeviceLayer::Show(film);
    return film->end.GetTask();
}
