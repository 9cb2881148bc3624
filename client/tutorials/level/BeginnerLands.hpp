#pragma once
#include "client/tutorials/level/Lesson.hpp"

// Lessons for beginners, on the lands that follow FirstLand.
namespace Gushmere::Client {

// Adds this year's lesson, if there is one, and hides features that would confuse beginners.
void AddBeginnerLesson(Engine::Node& node);

}  // namespace Gushmere::Client
