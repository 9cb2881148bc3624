#include "base/Log.hpp"

#include <spdlog/sinks/base_sink.h>

#include <cstdio>
#include <map>
#include <mutex>

namespace Base {
namespace {

std::string_view LevelName(spdlog::level::level_enum level) {
    switch (level) {
        case spdlog::level::trace:
            return "Trace";
        case spdlog::level::debug:
            return "Debug";
        case spdlog::level::info:
            return "Info";
        case spdlog::level::warn:
            return "Warn";
        case spdlog::level::err:
            return "Error";
        default:
            return "Fatal";
    }
}

class TargetSink : public spdlog::sinks::base_sink<std::mutex> {
public:
    void SetTarget(LogTarget next) {
        const std::lock_guard lock(mutex_);
        target = std::move(next);
    }

protected:
    void sink_it_(const spdlog::details::log_msg& message) override {
        const std::string line =
            fmt::format("[{}] {}: {}", std::string_view(message.logger_name.data(), message.logger_name.size()),
                        LevelName(message.level), std::string_view(message.payload.data(), message.payload.size()));
        if (target) {
            target(message.level, line);
        } else {
            std::fprintf(stderr, "%s\n", line.c_str());
        }
    }
    void flush_() override {}

private:
    LogTarget target;
};

struct Loggers {
    std::mutex Mutex;
    std::shared_ptr<TargetSink> Sink = std::make_shared<TargetSink>();
    std::map<std::string, std::shared_ptr<spdlog::logger>, std::less<>> ByName;
    spdlog::level::level_enum Least = spdlog::level::warn;
};

Loggers& All() {
    static Loggers loggers;
    return loggers;
}

}  // namespace

std::shared_ptr<spdlog::logger> GetLog(std::string_view name) {
    Loggers& all = All();
    const std::lock_guard lock(all.Mutex);
    auto found = all.ByName.find(name);
    if (found == all.ByName.end()) {
        auto logger = std::make_shared<spdlog::logger>(std::string(name), all.Sink);
        logger->set_level(all.Least);
        found = all.ByName.emplace(name, std::move(logger)).first;
    }
    return found->second;
}

void ConfigureLogging(LogTarget target, spdlog::level::level_enum least) {
    Loggers& all = All();
    const std::lock_guard lock(all.Mutex);
    all.Sink->SetTarget(std::move(target));
    all.Least = least;
    for (auto& [name, logger] : all.ByName) logger->set_level(least);
}

}  // namespace Base
