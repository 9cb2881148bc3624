#pragma once

namespace Engine {

// The clock of one scene, in seconds. Scale and FixedStep may be changed at any time.
struct SceneClock {
    double Time = 0;             // scaled time since the scene was opened
    float Delta = 0;             // the duration of this frame, in scaled seconds
    double WorldTime = 0;        // like Time, but doesn't advance while the scene is paused
    double RealTime = 0;         // unscaled time since the scene was opened
    float RealDelta = 0;         // unscaled length of this frame in seconds, at most 0.1
    float Scale = 1;             // 0 stops scaled time and fixed steps
    float FixedStep = 1 / 50.f;  // scaled time between fixed steps; a frame runs at most MaxFixedSteps of them
    static constexpr int MaxFixedSteps = 100;
};

}  // namespace Engine
