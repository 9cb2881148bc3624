#pragma once

namespace Engine {

// One scene's time, in seconds. Scale and FixedStep may be changed at any moment.
struct SceneClock {
    double Time = 0;             // scaled, since the scene opened
    float Delta = 0;             // scaled, of this frame
    double WorldTime = 0;        // the same time, but it stands while the scene is paused
    double RealTime = 0;         // whatever the scale
    float RealDelta = 0;         // at most 0.1
    float Scale = 1;             // 0 stops scaled time and the fixed steps
    float FixedStep = 1 / 50.f;  // of scaled time; at most MaxFixedSteps of them run in a frame
    static constexpr int MaxFixedSteps = 100;
};

}  // namespace Engine
