#pragma once
#include "client/tutorials/level/Lesson.hpp"

namespace Gushmere::Client {

// In the first level after something was bought in the town, who sold it explains it, once a campaign. An upgrade has a
// lesson by having a text, "tut_NAME". One that shows something, too, is a row of the table in the .cpp.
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
