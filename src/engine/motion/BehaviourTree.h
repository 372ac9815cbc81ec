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
#include "engine/motion/TreeScript.h"
#include "engine/records/Fields.h"

namespace engine {

// The task of a tree that is being called right now: see BehaviourTree::Task.
class TreeTask {
public:
    enum class Status { Ready, Running, Succeeded, Failed };
    Status status = Status::Ready;
    bool starting = true;  // the first call of a run

    // Set by the task: called once when this run ends, also when its branch is dropped or its tree is reset.
    std::function<void()> atEnd;

    void Succeed() { status = Status::Succeeded; }
    void Fail() { status = Status::Failed; }

    // What this node keeps from call to call, and for its later runs.
    template <class T> T& Storage() {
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
    template <class C, class R, class... A> void operator()(const char* name, R (C::*method)(A...)) { Add<C, R, A...>(name, method); }
    template <class C, class R, class... A> void operator()(const char* name, R (C::*method)(A...) const) { Add<C, R, A...>(name, method); }
    template <class C> void operator()(const char* name, bool C::* condition) {
        if (!found && arguments.empty() && wanted == name)
            found = [condition](Component& owner) { return dynamic_cast<C&>(owner).*condition ? Answer::Yes : Answer::No; };
    }

    enum class Answer { None, Yes, No };
    using Call = std::function<Answer(Component&)>;
    TreeTasks(std::string_view wanted, const std::vector<Value>& arguments) : wanted(wanted), arguments(arguments) {}
    Call found;  // the task of that name and number of arguments

private:
    template <class C, class R, class... A, class M> void Add(const char* name, M method) {
        if (found || sizeof...(A) != arguments.size() || wanted != name) return;
        std::tuple<std::decay_t<A>...> given;
        [[maybe_unused]] std::size_t next = 0;
        std::apply([&](auto&... each) { (Fields::Reader(arguments[next++]).Read(each), ...); }, given);
        found = [method, given](Component& owner) {
            C& target = dynamic_cast<C&>(owner);
            const auto call = [&](const auto&... each) { return (target.*method)(each...); };
            if constexpr (std::is_void_v<R>) {
                std::apply(call, given);
                return Answer::None;
            } else {
                return std::apply(call, given) ? Answer::Yes : Answer::No;
            }
        };
    }

    std::string_view wanted;
    const std::vector<Value>& arguments;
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

    void Tick();     // nothing while switched off; a finished tree starts again
    void Reset();    // the next tick starts at the root
    void Succeed();  // ends this run of the whole tree
    TreeTask::Status Status() const { return status; }

    // The task whose method is being called. Outside of a tick it is one that nobody reads, so that tasks can be
    // called by others, too.
    static TreeTask& Task();

    void Describe(Fields& f) override;

private:
    struct Run;
    TreeTask::Status TickNode(Run& now, const TreeScript::Node& node);
    TreeTask::Status TickTask(Run& now, const TreeScript::Node& node);
    TreeTask::Status TickChildren(Run& now, const TreeScript::Node& node);
    TreeTask::Status TickAll(Run& now, const TreeScript::Node& node);

    std::shared_ptr<TreeScript> script;
    std::shared_ptr<Run> run;  // none: starts at the root
    TreeTask::Status status = TreeTask::Status::Ready;
};

}  // namespace engine
