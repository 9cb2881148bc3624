#pragma once
#include <type_traits>

// One field list a record: the list declares the members and shows them, in order, to any visitor.
//
//   #define DEMO_FIELDS(F) F(int32_t, Seed, 0) F(std::string, Province, {})
//   struct Demo { GUSHMERE_FIELDS(DEMO_FIELDS) };
//   Base::VisitFields(demo, [](const char* name, auto& field) { ... });
//
// A type with a comma needs an alias. A derived record shows its base's fields first (GUSHMERE_DERIVED_FIELDS).

#define GUSHMERE_DECLARE_FIELD(Type, Name, ...) Type Name = __VA_ARGS__;
#define GUSHMERE_SHOW_FIELD(Type, Name, ...) visitor(#Name, self.Name);

#define GUSHMERE_FIELDS(LIST)                          \
    LIST(GUSHMERE_DECLARE_FIELD)                       \
    template <class Self, class Visitor>               \
    static void Fields(Self& self, Visitor&& visitor) { \
        LIST(GUSHMERE_SHOW_FIELD)                      \
    }

#define GUSHMERE_DERIVED_FIELDS(Parent, LIST)          \
    LIST(GUSHMERE_DECLARE_FIELD)                       \
    template <class Self, class Visitor>               \
    static void Fields(Self& self, Visitor&& visitor) { \
        Parent::Fields(self, visitor);                 \
        LIST(GUSHMERE_SHOW_FIELD)                      \
    }

namespace Base {

template <class Record, class Visitor>
void VisitFields(Record& record, Visitor&& visitor) {
    std::remove_const_t<Record>::Fields(record, visitor);
}

template <class T>
concept HasFields = requires(T& record) { T::Fields(record, [](const char*, auto&) {}); };

}  // namespace Base
