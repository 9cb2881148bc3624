#pragma once
#include "client/tutorials/level/Lesson.hpp"

namespace Gushmere::Client {

// Explains new upgrades in the first level after their purchase, once per campaign. An upgrade has a lesson if there is
// a text "tut_NAME". Demonstrations are defined in the table of the .cpp file.
class UpgradeLessons : public Lesson {
public:
    void Created() override;

protected:
    Engine::Routine Teach() override;

private:
    Engine::Routine Explain(std::string upgrade);
    Engine::Routine TryTool(const struct UpgradeRow& row, std::string teacher);

    bool isTrying = false;
};

}  // namespace Gushmere::Client
