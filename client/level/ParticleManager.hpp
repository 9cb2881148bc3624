#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/level/LevelView.hpp"
#include "client/level/RequireInScene.hpp"

namespace Gushmere::Client {

// Shows amounts of money that fly up from where they were spent, and other short texts over the level.
class ParticleManager : public LevelComponent {
public:
    // The component "particles" in the scene's layout.
    static ParticleManager& Of(Engine::Scene& scene) { return RequireInScene<ParticleManager>(scene, "particles"); }

    void EmitExpense(double value, Engine::Vec2 at);
    void EmitExpense(double value, GamePosition at) { EmitExpense(value, ToWorld(at)); }
    void EmitRefund(double value, Engine::Vec2 at) { EmitAmount(value, at, "RefundColor"); }
    void EmitRefund(double value, GamePosition at) { EmitRefund(value, ToWorld(at)); }
    void EmitTextParticle(const std::string& text, GamePosition at, const Engine::Color& color, float speed = 1) {
        Emit(text, ToWorld(at), color, speed);
    }
    void Explain(const std::string& text, GamePosition at);  // shows a sentence, which moves slowly enough to be read
    bool IsExplaining() const;                               // returns whether such a sentence is visible

    void Created() override;

private:
    void EmitAmount(double value, Engine::Vec2 at, std::string_view color);
    void Emit(const std::string& text, Engine::Vec2 at, const Engine::Color& color, float speed, double amount = 0);
    bool IsBeingRead(const std::string& text, Engine::Vec2 at, Engine::Vec2 size) const;
    Engine::Vec2 AvoidOtherTexts(Engine::Vec2 at, Engine::Vec2 size) const;

    struct Words {
        Engine::Handle<Engine::Node> Node;
        Engine::Vec2 Size;  // in world units
        std::string Text;
        Engine::Vec2 Place;  // the requested position, before the text was moved to a free place
        double Amount;       // the amount of money that the text shows; 0 if it's a sentence
        double Since;        // the scene's real time when the text appeared
    };
    std::vector<Words> words;  // the visible texts
};

// A floating text, which rises, fades out and returns to its pool.
class FloatingText : public Engine::Component {
public:
    static constexpr float Height = 100;  // how far a text rises, in its canvas's units
    float Speed = 1;
    bool IsAdvice() const { return Speed < 1; }  // true for sentences, which take longer to read than amounts of money
    void Enabled() override;

private:
    Engine::Routine Rise();
};

}  // namespace Gushmere::Client
