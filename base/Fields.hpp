#pragma once
#include <type_traits>

// Lists the fields of a record once: the list declares the members and passes them, in order, to any visitor.
//
//   #define DEMO_FIELDS(F) F(int32_t, Seed, 0) F(std::string, Province, {})
//   struct Demo { GUSHMERE_FIELDS(DEMO_FIELDS) };
//   Base::VisitFields(demo, [](const char* name, auto& field) { ... });
//
// A type with a comma needs an alias. Records of up to about 80 fields use GUSHMERE_MEMBERS, see below.

#define GUSHMERE_DECLARE_FIELD(Type, Name, ...) Type Name = __VA_ARGS__;
#define GUSHMERE_SHOW_FIELD(Type, Name, ...) visitor(#Name, self.Name);

#define GUSHMERE_FIELDS(LIST)                           \
    LIST(GUSHMERE_DECLARE_FIELD)                        \
    template <class Self, class Visitor>                \
    static void Fields(Self& self, Visitor&& visitor) { \
        LIST(GUSHMERE_SHOW_FIELD)                       \
    }

// For structs that declare their members as usual, for example in another order, and then list their names:
//   GUSHMERE_SHOW(Position, Supply, ...)        members that are stored and shown in tools: Fields(self, visitor)
//   GUSHMERE_SHOW_AFTER(Parent, ...)            like GUSHMERE_SHOW, but after the fields of the base class Parent
//   GUSHMERE_SHOW_ANSWERS(OilCapacity, ...)     results of methods without arguments: Answers(self, visitor)
//   GUSHMERE_SHOW_HIDDEN(wagonPriority, ...)    internal state that only state hashes include: Hidden(self, visitor)
#define GUSHMERE_PARENS ()
#define GUSHMERE_EXPAND(...) GUSHMERE_EXPAND3(GUSHMERE_EXPAND3(GUSHMERE_EXPAND3(GUSHMERE_EXPAND3(__VA_ARGS__))))
#define GUSHMERE_EXPAND3(...) GUSHMERE_EXPAND2(GUSHMERE_EXPAND2(GUSHMERE_EXPAND2(GUSHMERE_EXPAND2(__VA_ARGS__))))
#define GUSHMERE_EXPAND2(...) GUSHMERE_EXPAND1(GUSHMERE_EXPAND1(GUSHMERE_EXPAND1(GUSHMERE_EXPAND1(__VA_ARGS__))))
#define GUSHMERE_EXPAND1(...) __VA_ARGS__
#define GUSHMERE_EACH(macro, ...) __VA_OPT__(GUSHMERE_EXPAND(GUSHMERE_EACH_STEP(macro, __VA_ARGS__)))
#define GUSHMERE_EACH_STEP(macro, first, ...) \
    macro(first) __VA_OPT__(GUSHMERE_EACH_AGAIN GUSHMERE_PARENS(macro, __VA_ARGS__))
#define GUSHMERE_EACH_AGAIN() GUSHMERE_EACH_STEP

#define GUSHMERE_SHOW_MEMBER(Name) visitor(#Name, self.Name);
#define GUSHMERE_SHOW_ANSWER_(Name) visitor(#Name, self.Name());
#define GUSHMERE_SHOW(...)                                                                \
    template <class Self, class Visitor>                                                  \
    static void Fields([[maybe_unused]] Self& self, [[maybe_unused]] Visitor&& visitor) { \
        GUSHMERE_EACH(GUSHMERE_SHOW_MEMBER, __VA_ARGS__)                                  \
    }
#define GUSHMERE_SHOW_AFTER(Parent, ...)                 \
    template <class Self, class Visitor>                 \
    static void Fields(Self& self, Visitor&& visitor) {  \
        Parent::Fields(self, visitor);                   \
        GUSHMERE_EACH(GUSHMERE_SHOW_MEMBER, __VA_ARGS__) \
    }
#define GUSHMERE_SHOW_ANSWERS(...)                        \
    template <class Self, class Visitor>                  \
    static void Answers(Self& self, Visitor&& visitor) {  \
        GUSHMERE_EACH(GUSHMERE_SHOW_ANSWER_, __VA_ARGS__) \
    }
#define GUSHMERE_SHOW_HIDDEN(...)                        \
    template <class Self, class Visitor>                 \
    static void Hidden(Self& self, Visitor&& visitor) {  \
        GUSHMERE_EACH(GUSHMERE_SHOW_MEMBER, __VA_ARGS__) \
    }

// Declares members and lists them as fields at the same time. Each is (type, name) or (type, name, default value); a
// member without a default starts at zero or empty. For at most about 80 members; longer lists use GUSHMERE_FIELDS.
//   struct Friend { GUSHMERE_MEMBERS((std::string, Username), (int32_t, UserID), (int32_t, Rank, -1)) };
#define GUSHMERE_DECLARE_MEMBER_(Type, Name, ...) GUSHMERE_DECLARE_ZERO##__VA_OPT__(_NOT)(Type, Name, __VA_ARGS__)
#define GUSHMERE_DECLARE_ZERO(Type, Name, ...) Type Name{};
#define GUSHMERE_DECLARE_ZERO_NOT(Type, Name, ...) Type Name = __VA_ARGS__;
#define GUSHMERE_DECLARE_MEMBER(member) GUSHMERE_DECLARE_MEMBER_ member
#define GUSHMERE_SHOW_DECLARED_(Type, Name, ...) visitor(#Name, self.Name);
#define GUSHMERE_SHOW_DECLARED(member) GUSHMERE_SHOW_DECLARED_ member
#define GUSHMERE_MEMBERS(...)                              \
    GUSHMERE_EACH(GUSHMERE_DECLARE_MEMBER, __VA_ARGS__)    \
    template <class Self, class Visitor>                   \
    static void Fields(Self& self, Visitor&& visitor) {    \
        GUSHMERE_EACH(GUSHMERE_SHOW_DECLARED, __VA_ARGS__) \
    }
// Like GUSHMERE_MEMBERS, for a derived record; the fields of the base class come first.
#define GUSHMERE_DERIVED_MEMBERS(Parent, ...)              \
    GUSHMERE_EACH(GUSHMERE_DECLARE_MEMBER, __VA_ARGS__)    \
    template <class Self, class Visitor>                   \
    static void Fields(Self& self, Visitor&& visitor) {    \
        Parent::Fields(self, visitor);                     \
        GUSHMERE_EACH(GUSHMERE_SHOW_DECLARED, __VA_ARGS__) \
    }

namespace Base {

template <class Record, class Visitor>
void VisitFields(Record& record, Visitor&& visitor) {
    std::remove_const_t<Record>::Fields(record, visitor);
}

template <class T>
concept HasFields = requires(T& record) {
    T::Fields(record, [](const char*, auto&) {});
};

}  // namespace Base
