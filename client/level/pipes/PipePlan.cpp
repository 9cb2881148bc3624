#include "client/level/pipes/PipePlan.hpp"

#include <cmath>

#include "client/level/ground/ClosedGround.hpp"

namespace Gushmere::Client {
namespace {

const char* FindRefusal(Level& level, Elbow& from, const PipePlan& plan) {
    const LevelData& data = level.Data();
    const Fix32 half = level.Config().LevelHalfWidth;
    const auto atSurface = [](const Elbow& elbow) { return elbow.Rig() || elbow.Company() || elbow.Refinery(); };
    const bool isFirstPipe = !plan.Target && GetConnectedPipes(from).empty();
    if (plan.Target ? PipeIntersects(level.Data(), from, *plan.Target) : PipeIntersects(level.Data(), from, plan.End))
        return "pipe_disallowed_intersect";
    if (plan.Target == &from) return "pipe_disallowed_tooshort";
    if (plan.End.J < Fix32::Zero()) return "pipe_disallowed_aboveground";
    if (plan.End.I < -half || plan.End.I > half || plan.End.J > level.Config().LevelHeight)
        return "pipe_disallowed_out_of_bounds";
    if (plan.End.J > data.CurrentGroundHeight)
        return level.IsDeepMode()                    ? "pipe_disallowed_out_of_bounds"
               : OpensDuringLease(level, plan.End.J) ? "pipe_disallowed_closed"
                                                     : "pipe_disallowed_closed_lease";
    if (from.Company() && (isFirstPipe || (plan.Target && plan.Target->Company()))) return "pipe_disallowed_company";
    if (from.Refinery() && (isFirstPipe || (plan.Target && plan.Target->Refinery()))) return "pipe_disallowed_refinery";
    if (plan.Target && atSurface(from) && atSurface(*plan.Target)) return "pipe_disallowed_surface";
    if (!CanBranchElbow(level.Config(), from)) return "pipe_disallowed_branch";
    if (plan.Target && !CanBranchElbow(level.Config(), *plan.Target)) return "pipe_disallowed_branch";
    if (plan.Target && ElbowsConnected(from, *plan.Target)) return "pipe_disallowed_connected";
    return nullptr;
}

}  // namespace

PipePlan PipePlan::Make(Level& level, Elbow& from, GamePosition finger) {
    PipePlan plan;
    plan.End = finger;
    plan.Target = ElbowAt(level.Data(), level.Config(), finger);
    if (plan.Target) plan.End = plan.Target->Position;
    const Level::PipeEstimate estimate = level.EstimatePipeBuildPrice(from, plan.End);
    plan.Price = static_cast<int>(std::ceil(estimate.Price.Double()));
    plan.RockCost = estimate.RockCost.Double();
    plan.WaterSavings = estimate.WaterSavings.Double();
    plan.Refusal = FindRefusal(level, from, plan);
    return plan;
}

}  // namespace Gushmere::Client
