#pragma once
#include <optional>
#include <utility>

namespace Gushmere::Client {

// What one scene leaves to another to do. It can't be looked at, only taken, and is gone then: nobody does it twice.
//
//   if (const auto year = arrival.Recap.Take()) Tell(*year);
template <class T>
class Errand {
public:
    Errand() = default;
    Errand(T what) : what(std::move(what)) {}
    Errand(std::optional<T> what) : what(std::move(what)) {}
    Errand(Errand&& other) noexcept : what(other.Take()) {}
    Errand& operator=(Errand&& other) noexcept {
        what = other.Take();
        return *this;
    }

    explicit operator bool() const { return what.has_value(); }  // whether there is one
    std::optional<T> Take() { return std::exchange(what, std::nullopt); }
    // Of several who could take it, the one who is meant.
    template <class Test>
    std::optional<T> TakeIf(Test isMine) {
        return what && isMine(std::as_const(*what)) ? Take() : std::nullopt;
    }

private:
    std::optional<T> what;
};

}  // namespace Gushmere::Client
