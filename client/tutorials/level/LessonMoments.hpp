#pragma once

#include "client/tutorials/level/EventLessons.hpp"

// Triggers for lessons: events of the level, and events of all its objects of one kind.
//
//   On(&Level::SiloBought)
//   OnEach(&Pipe::HitRock)
//   OnEach(&Pipe::PipeProgressed, [](const Level&, const auto& drilling) { return drilling.DrillingRock; })
namespace Gushmere::Client {

// Returns the horizontal position of an event, relative to the level's centre.
template <class Args>
Fix32 GetSide(const Args& what) {
    if constexpr (requires { what.Pipe.DrillPosition(); }) {
        return what.Pipe.DrillPosition().I;
    } else if constexpr (requires { what.Elbow.Position.I; }) {
        return what.Elbow.Position.I;
    } else if constexpr (requires { what.Rig.Position; }) {
        return what.Rig.Position;
    } else if constexpr (requires { what.Silo.Position; }) {
        return what.Silo.Position;
    } else if constexpr (requires { what.Refinery.Position; }) {
        return what.Refinery.Position;
    } else {
        return {};
    }
}

struct Always {
    template <class Args>
    bool operator()(const Level&, const Args&) const {
        return true;
    }
};

template <class Args, class Test = Always>
LessonMoment On(Level::LevelEvent<Args> Level::*event, Test counts = {}) {
    return [=](Level& level, Base::Subscriptions& listening, std::function<void(Fix32)> happened) {
        listening += (level.*event).Subscribe([=](Level& land, const Args& args) {
            if (counts(land, args)) happened(GetSide(args));
        });
    };
}

// Returns where the level stores its objects of a kind, and which event announces new ones. Buyers are never added.
constexpr auto FindPlace(const Rig*) { return std::pair(&LevelData::Rigs, &Level::RigCreated); }
constexpr auto FindPlace(const Pipe*) { return std::pair(&LevelData::Pipes, &Level::PipeCreated); }
constexpr auto FindPlace(const Elbow*) { return std::pair(&LevelData::Elbows, &Level::ElbowCreated); }
constexpr auto FindPlace(const Refinery*) { return std::pair(&LevelData::Refineries, &Level::RefineryCreated); }
constexpr auto FindPlace(const Company*) { return std::pair(&LevelData::Companies, nullptr); }

// Returns a trigger for an event that any object of one kind can raise. Objects that already exist when a level is
// continued are included.
template <class Thing, class Sender, class Args, class Test = Always>
LessonMoment OnEach(Base::Event<Sender, Args> Thing::*event, Test counts = {}) {
    return [=](Level& level, Base::Subscriptions& listening, std::function<void(Fix32)> happened) {
        static constexpr auto Place = FindPlace(static_cast<Thing*>(nullptr));
        const auto follow = [=, &level, &listening, known = 0]() mutable {
            auto& things = level.Data().*Place.first;
            for (; known < things.Count(); ++known) {
                listening += (things[known].*event).Subscribe([=, &level](Sender&, const Args& args) {
                    if (counts(level, args)) happened(GetSide(args));
                });
            }
        };
        auto followed = follow;
        followed();
        if constexpr (Place.second != nullptr)
            listening += (level.*Place.second).Subscribe([followed](auto&, const auto&) mutable { followed(); });
    };
}

}  // namespace Gushmere::Client
