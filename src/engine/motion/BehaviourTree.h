#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Component.h"
#include "engine/records/Fields.h"

namespace engine {

struct TreeScript;

// The task of a tree that is being called right now: see BehaviourTree::Task.
class TreeTask {
public:
    enum class Status { Ready, Running, Succeeded, Failed };
    Status status = Status::Ready;
    bool starting = true;               // the first call of a run

    void Succeed() { status = Status::Succeeded; }
    void Fail() { status = Status::Failed; }

    // What this node keeps from call to call, and for its later runs.
    template <class T>
    T& Storage() {
        if (!std::any_cast<T>(&storage)) storage = T{};
        return *std::any_cast<T>(&storage);
    }

private:
    std::any storage;
};

// Lists what a tree may name. A member that answers `bool`, or is one, is a condition; a method without an answer is an
// action: it is called at every tick until it says Succeed or Fail through BehaviourTree::Task.
class TreeTasks {
public:
    template <class C, class R, class... A>
    void operator()(const char* name, R (C::*method)(A...)) { Add<C, R, A...>(name, method); }
    template <class C, class R, class... A>
    void operator()(const char* name, R (C::*method)(A...) const) { Add<C, R, A...>(name, method); }
    template <class C>
    void operator()(const char* name, bool C::*condition) {
        Offer(name, 0, [condition](Component& owner, const std::vector<Value>&) { return dynamic_cast<C&>(owner).*condition ? Answer::Yes : Answer::No; });
    }

    enum class Answer { None, Yes, No };
    using Call = std::function<Answer(Component&, const std::vector<Value>&)>;
    TreeTasks(std::string_view wanted, std::size_t arguments) : wanted(wanted), wantedArguments(arguments) {}
    Call found;                         // the task of that name and number of arguments

private:
    template <class C, class R, class... A, class M>
    void Add(const char* name, M method) {
        Offer(name, sizeof...(A), [method](Component& owner, const std::vector<Value>& arguments) {
            return Run<R>(dynamic_cast<C&>(owner), method, arguments, std::index_sequence_for<A...>(), static_cast<std::tuple<std::decay_t<A>...>*>(nullptr));
        });
    }
    void Offer(const char* name, std::size_t arguments, Call call) {
        if (!found && arguments == wantedArguments && wanted == name) found = std::move(call);
    }
    template <class T>
    static T Read(const Value& value) {
        T result{};
        Fields::Reader(value).Read(result);
        return result;
    }
    template <class R, class C, class M, std::size_t... I, class T>
    static Answer Run(C& owner, M method, [[maybe_unused]] const std::vector<Value>& arguments, std::index_sequence<I...>, T*) {
        if constexpr (std::is_void_v<R>) {
            (owner.*method)(Read<std::tuple_element_t<I, T>>(arguments[I])...);
            return Answer::None;
        } else {
            return (owner.*method)(Read<std::tuple_element_t<I, T>>(arguments[I])...) ? Answer::Yes : Answer::No;
        }
    }

    std::string_view wanted;
    std::size_t wantedArguments;
};

// A component whose members a tree on the same object may name.
class TaskSource {
public:
    virtual ~TaskSource() = default;
    // void BasicAI::DescribeTasks(TreeTasks& t) { t("UseSkills", &BasicAI::UseSkills); t("rage", &BasicAI::rage); }
    virtual void DescribeTasks(TreeTasks& tasks) = 0;
};

// Decides by a script from content/trees, whose tasks are members of the components beside it. Nothing ticks it but you.
class BehaviourTree : public Component {
public:
    const std::shared_ptr<TreeScript>& Script() const { return script; }
    void SetScript(std::shared_ptr<TreeScript> next);

    void Tick();                        // nothing while switched off; a finished tree starts again
    void Reset();                       // the next tick starts at the root
    void Succeed();                     // ends this run of the whole tree
    TreeTask::Status Status() const { return status; }

    // The task whose method is being called. Outside of a tick it is one that nobody reads, so that tasks can be
    // called by others, too.
    static TreeTask& Task();

    void Describe(Fields& fields) override;

private:
    struct Run;
    std::shared_ptr<TreeScript> script;
    std::shared_ptr<Run> run;
    TreeTask::Status status = TreeTask::Status::Ready;
};

} // namespace engine
