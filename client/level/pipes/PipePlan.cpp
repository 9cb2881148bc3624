#include "client/level/pipes/PipePlan.hpp"

#include <algorithm>
#include <cmath>

#include "client/level/pipes/MissedOil.hpp"

namespace Gushmere::Client {

static const char* FindRefusal(Level& level, Elbow& from, const PipePlan& plan) {
    const LevelData& data = level.Data();
    const Fix32 half = level.Config().LevelHalfWidth;
    const auto atSurface = [](const Elbow& elbow) { return elbow.Rig() || elbow.Company() || elbow.Refinery(); };
    const bool isFirstPipe = !plan.Target && GetConnectedPipes(from).empty();
    if (plan.Target ? PipeIntersects(level.Data(), from, *plan.Target) : PipeIntersects(level.Data(), from, plan.End))
        return "pipe_disallowed_intersect";
    if (plan.Target == &from) return "pipe_disallowed_tooshort";
    if (plan.End.J < Fix32::Zero()) return "pipe_disallowed_aboveground";
    if (plan.End.I < -half || plan.End.I > half || plan.End.J > data.CurrentGroundHeight)
        return "pipe_disallowed_out_of_bounds";
    if (from.Company() && (isFirstPipe || (plan.Target && plan.Target->Company()))) return "pipe_disallowed_company";
    if (from.Refinery() && (isFirstPipe || (plan.Target && plan.Target->Refinery()))) return "pipe_disallowed_refinery";
    if (plan.Target && atSurface(from) && atSurface(*plan.Target)) return "pipe_disallowed_surface";
    if (!CanBranchElbow(level.Config(), from)) return "pipe_disallowed_branch";
    if (plan.Target && !CanBranchElbow(level.Config(), *plan.Target)) return "pipe_disallowed_branch";
    if (plan.Target && ElbowsConnected(from, *plan.Target)) return "pipe_disallowed_connected";
    return nullptr;
}

static bool Holds(const Well* well, Fix64 Container::*fluid) { return well && well->Supply.*fluid > 0; }

// Checks a pipe that connects a buyer or a refinery. Buyers accept only gas through pipes, and refineries only water,
// but players often try to connect oil.
static void CheckInlet(const LevelData& data, const Elbow& inlet, Elbow& source, PipePlan& plan) {
    const auto wanted = inlet.Company() ? &Container::Gas : &Container::Water;
    const auto brings = [&](const Elbow* joint) { return Holds(joint->Well(), wanted); };
    plan.Remark = inlet.Company() ? "pipe_to_company" : "pipe_to_refinery";
    plan.IsUseless = !brings(&source) && std::ranges::none_of(GetOpenNetwork(data, source), brings);
    if (!inlet.Company() || !IsBoardedUp(data, *inlet.Company())) return;
    plan.Remark = "pipe_to_boarded_up";
    plan.IsUseless = true;
}

// Examines a planned pipe for possible mistakes, such as missing the oil, and stores them in the plan.
static void AddRemarks(LevelData& data, Elbow& from, PipePlan& plan) {
    const auto isInlet = [](const Elbow* joint) { return joint && (joint->Company() || joint->Refinery()); };
    if (isInlet(plan.Target)) return CheckInlet(data, *plan.Target, from, plan);
    if (isInlet(&from)) return plan.Target ? CheckInlet(data, from, *plan.Target, plan) : void();
    const Well* well = data.Ground.FogAt(plan.End) ? nullptr : WellAt(data, plan.End);
    const auto isIn = [&](Fix64 Container::*fluid) { return Holds(well, fluid); };
    if (isIn(&Container::Oil) || isIn(&Container::Gas) || isIn(&Container::Water)) plan.Reached = well;
    plan.MustWait = !plan.Target && Holds(from.Well(), &Container::Oil) && (!well || isIn(&Container::Oil));
    const MissedOil missed = MissedOil::Find(data, from.Position, plan.End);
    // There is no warning about a well beside the pipe's end if the pipe leads to a joint, because the player wasn't
    // aiming at the well.
    if (!missed || (plan.Target && missed.IsBeside)) return;
    plan.Missed = missed.Of;
    plan.Remark = missed.IsBeside ? "pipe_beside_oil" : "pipe_through_oil";
    plan.IsUseless = true;
}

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
    if (!plan.Refusal && !level.IsDeepMode()) AddRemarks(level.Data(), from, plan);
    return plan;
}

bool HasFreeWay(Level& level, Elbow& from, const Well& well) {
    LevelData& data = level.Data();
    const Fix32 length = from.Position.DistanceTo(well.Position);
    for (Fix32 drilled; drilled < length; drilled += Fix32::One()) {
        const GamePosition at = GamePosition::Lerp(from.Position, well.Position, drilled / length);
        if (!WellAt(data, at) && (RockAt(data, at) || LavaAt(data, at))) return false;
    }
    return !PipePlan::Make(level, from, well.Position).Refusal;
}

}  // namespace Gushmere::Client
