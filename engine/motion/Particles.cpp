#include "engine/motion/Particles.hpp"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/app/App.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Particles);

const ParticleRecipe* Particles::GetRecipe() {
    if (loadedRecipe != Recipe) {
        loadedRecipe = Recipe;
        recipe = GetApp().Motions.GetParticles(Recipe);
        list.clear();
        if (recipe) {
            list.reserve(static_cast<size_t>(recipe->Most));
            points.reserve(static_cast<size_t>(recipe->Most) * 4);
            indices.reserve(static_cast<size_t>(recipe->Most) * 6);
        }
    }
    return recipe;
}

void Particles::Enabled() {
    if (hasBegun) return;
    hasBegun = true;
    // The seed depends on the position, so that neighbours differ and every run looks the same.
    const Vec2 place = GetNode().GetWorldPosition();
    random.State += static_cast<uint64_t>(std::llround(place.X * 1000) * 31 + std::llround(place.Y * 1000));
    if (!Plays) return;
    Play();
    if (!GetRecipe()) return;
    constexpr float Step = 0.05f;
    for (float left = WarmUp; left > 0; left -= Step) Move(*recipe, Step);
}

void Particles::Play() {
    emits = true;
    time = due = 0;
    if (GetRecipe()) Emit(recipe->Burst);
}

void Particles::Emit(int count) {
    if (!GetRecipe()) return;
    for (int i = 0; i < count; ++i) {
        ParticleStart start;
        float turn = 0;
        start.Position = ChoosePlace(*recipe, turn);
        const float perUnit = GetPicturePixelsPerUnit(GetNode());
        start.Velocity =
            Vec2{Choose(recipe->Speed) * SpeedFactor / perUnit, 0}.Rotated(Choose(recipe->Direction) + turn);
        Emit(start);
    }
}

void Particles::Emit(const ParticleStart& start) {
    if (!GetRecipe() || list.size() >= static_cast<size_t>(std::max(recipe->Most, 0))) return;
    const float perUnit = GetPicturePixelsPerUnit(GetNode());
    Particle one;
    one.At = start.Position;
    one.Way = start.Velocity
                  ? *start.Velocity
                  : Vec2{Choose(recipe->Speed) * SpeedFactor / perUnit, 0}.Rotated(Choose(recipe->Direction));
    one.Age = 0;
    one.Life = start.Life.value_or(Choose(recipe->Life));
    one.Size = start.Size.value_or(Choose(recipe->Size) * SizeFactor / perUnit);
    one.Angle = start.Angle.value_or(Choose(recipe->Angle));
    one.Turn = Choose(recipe->Turn);
    one.Tint = start.Tint.value_or(Lerp(recipe->FromColor, recipe->ToColor, random.Value()) * StartTint);
    one.Picture = recipe->Pictures.empty() ? nullptr : random.Choose(recipe->Pictures);
    if (!recipe->Follows) {
        const Transform& place = GetNode().GetTransform();
        one.Way = place * one.Way - place.Origin;
        one.At = place * one.At;
        one.Size *= place.Y.Length();
    }
    list.push_back(one);
}

Vec2 Particles::ChoosePlace(const ParticleRecipe& from, float& turn) {
    if (!mesh.empty()) return ChooseOnMesh();
    const float perUnit = GetPicturePixelsPerUnit(GetNode());
    const float angle = Choose(from.Arc);
    if (from.Outwards) turn = angle;
    const Vec2 inBox{random.Range(-0.5f, 0.5f) * from.Area.X, random.Range(-0.5f, 0.5f) * from.Area.Y};
    return (Vec2{Choose(from.Radius), 0}.Rotated(angle) + inBox) / perUnit;
}

Vec2 Particles::ChooseOnMesh() {
    const float area = random.Range(0.f, meshAreas.back());
    const auto found = std::ranges::upper_bound(meshAreas, area);
    const size_t first = std::min(static_cast<size_t>(found - meshAreas.begin()), meshAreas.size() - 1) * 3;
    float along = random.Value(), up = random.Value();
    if (along + up > 1) {
        along = 1 - along;
        up = 1 - up;
    }
    return mesh[first] + (mesh[first + 1] - mesh[first]) * along + (mesh[first + 2] - mesh[first]) * up;
}

void Particles::SetMesh(std::span<const Vec2> triangles) {
    mesh.assign(triangles.begin(), triangles.end() - static_cast<ptrdiff_t>(triangles.size() % 3));
    meshAreas.clear();
    float sum = 0;
    for (size_t i = 0; i < mesh.size(); i += 3) {
        const Vec2 a = mesh[i + 1] - mesh[i], b = mesh[i + 2] - mesh[i];
        sum += std::abs(a.X * b.Y - a.Y * b.X) / 2;
        meshAreas.push_back(sum);
    }
}

void Particles::Update() {
    if (!GetRecipe()) return;
    Move(*recipe, GetMotionTime(*this, RealTime));
}

void Particles::Move(const ParticleRecipe& from, float seconds) {
    if (seconds <= 0) return;
    float scale = 1 / GetPicturePixelsPerUnit(GetNode());
    if (!from.Follows && !list.empty()) scale *= GetNode().GetTransform().Y.Length();
    const float kept = std::exp(-from.Drag * seconds);
    for (Particle& one : list) {
        one.Age += seconds;
        one.Way = (one.Way + from.Gravity * (scale * seconds)) * kept;
        one.At += one.Way * seconds;
        one.Angle += one.Turn * seconds;
    }
    std::erase_if(list, [](const Particle& one) { return one.Age >= one.Life; });
    if (!emits) return;
    time += seconds;
    due += seconds * from.Rate * RateFactor;
    const float whole = std::floor(due);
    due -= whole;
    Emit(static_cast<int>(std::min(whole, static_cast<float>(from.Most))));
    if (from.Seconds > 0 && time >= from.Seconds) emits = false;
}

void Particles::Draw(Painter& painter) {
    if (list.empty()) return;
    if (recipe->Glows) painter.SetBlend(Blend::Add);
    const Transform toNode = recipe->Follows ? Transform{} : GetNode().GetTransform().Inverse();
    const Texture* page = nullptr;
    points.clear();
    indices.clear();
    const auto flush = [&] {
        if (!points.empty()) painter.DrawTriangles(points, indices, page);
        points.clear();
        indices.clear();
    };
    for (const Particle& one : list) {
        const float passed = one.Age / one.Life;
        Color tint = one.Tint * Tint;
        tint = {tint.R * recipe->Red.At(passed), tint.G * recipe->Green.At(passed), tint.B * recipe->Blue.At(passed),
                tint.A * recipe->OpacityOverLife.At(passed)};
        if (tint.A <= 0) continue;
        const Texture* own = one.Picture && !one.Picture->Parts.empty() ? one.Picture->Parts.front().Page : nullptr;
        if (own != page) flush();
        page = own;
        AddPicture(one, one.Picture ? *one.Picture : Sprite{}, one.Size * recipe->SizeOverLife.At(passed),
                   one.Angle + (recipe->Points ? one.Way.Angle() : 0), tint, toNode);
    }
    flush();
}

void Particles::AddPicture(const Particle& one, const Sprite& picture, float size, float angle, const Color& tint,
                           const Transform& toNode) {
    const Transform place = toNode * Transform::Of(one.At, angle, {size, size});
    const auto first = static_cast<uint32_t>(points.size());
    if (picture.Parts.empty()) {
        static constexpr std::array<Vec2, 3> plain{Vec2{-0.5f, -0.29f}, Vec2{0.5f, -0.29f}, Vec2{0, 0.58f}};
        for (size_t i = 0; i < 3; ++i) {
            points.push_back({place * plain[i], tint, {}});
            indices.push_back(first + static_cast<uint32_t>(i));
        }
        return;
    }
    // A particle's size is the length of the picture's longer side.
    const Sprite::Part& part = picture.Parts.front();
    const Vec2 whole = picture.Size / std::max(picture.Size.X, picture.Size.Y);
    const Rect cover{(part.Cover.Min - Vec2{0.5f, 0.5f}) * whole, (part.Cover.Max - Vec2{0.5f, 0.5f}) * whole};
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
        points.push_back({place * cover.At(corner), tint, part.Area.At(Vec2{corner.X, 1 - corner.Y})});
    }
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(first + corner);
}

}  // namespace Engine
