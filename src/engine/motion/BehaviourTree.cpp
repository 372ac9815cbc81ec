#include "engine/motion/BehaviourTree.h"

#include "engine/motion/TreeScript.h"

namespace engine {

namespace {
REGISTER(BehaviourTree);

using Result = TreeTask::Status;
using Node = TreeScript::Node;

TreeTask* current = nullptr;

bool Ended(Result status) { return status == Result::Succeeded || status == Result::Failed; }
}  // namespace

struct BehaviourTree::Run {
    struct State {
        TreeTask task;
        std::size_t next = 0;  // child that is running
        int rounds = 0;
        std::vector<Result> children;  // of a parallel
        TreeTasks::Call call;
        Ref<Component> owner;
        bool bound = false;
    };
    std::shared_ptr<TreeScript> script;
    std::vector<State> states;
    bool dropped = false;  // by a task that reset the tree

    State& Of(const Node& node) { return states[static_cast<std::size_t>(node.index)]; }
    // Its next call starts a new run.
    void Restart(const Node& node) {
        State& state = Of(node);
        if (const std::function<void()> atEnd = std::exchange(state.task.atEnd, {})) atEnd();
        state.task.starting = true;
        state.task.status = Result::Ready;
        state.next = 0;
        state.rounds = 0;
        state.children.clear();
        for (const Node& child : node.children) Restart(child);
    }
};

TreeTask& BehaviourTree::Task() {
    static TreeTask nobody;
    return current ? *current : nobody;
}

namespace {
// What every tree can do.
TreeTasks::Call BuiltIn(const Node& node) {
    if (node.task == "Succeed") return [](Component&) { return TreeTasks::Answer::Yes; };
    if (node.task == "Fail") return [](Component&) { return TreeTasks::Answer::No; };
    if (node.task != "Wait" || node.arguments.size() != 1) return {};
    return [seconds = node.arguments[0].Fraction()](Component&) {
        TreeTask& task = BehaviourTree::Task();
        if (task.starting) task.Storage<double>() = Time::now + seconds;
        if (Time::now > task.Storage<double>() - 1e-3) task.Succeed();
        return TreeTasks::Answer::None;
    };
}
}  // namespace

Result BehaviourTree::TickTask(Run& now, const Node& node) {
    Run::State& state = now.Of(node);
    if (!state.bound) {
        state.bound = true;
        state.owner = this;
        state.call = BuiltIn(node);
        for (Component* component : object->Components()) {
            auto* source = dynamic_cast<TaskSource*>(component);
            if (!source || state.call) continue;
            TreeTasks tasks(node.task, node.arguments);
            source->DescribeTasks(tasks);
            state.call = std::move(tasks.found);
            state.owner = component;
        }
        if (!state.call)
            Log::Fault(object->Path() + " has no task " + node.task + " with " + std::to_string(node.arguments.size()) + " arguments");
    }
    if (!state.call || !state.owner) return Result::Failed;
    TreeTask* outer = std::exchange(current, &state.task);  // a task may tick another tree
    TreeTasks::Answer answer = TreeTasks::Answer::No;
    state.task.status = Result::Running;
    World::Try(object, [&] { answer = state.call(*state.owner); });
    current = outer;
    if (!now.dropped) state.task.starting = false;
    if (answer == TreeTasks::Answer::None) return state.task.status;
    return answer == TreeTasks::Answer::Yes ? Result::Succeeded : Result::Failed;
}

Result BehaviourTree::TickChildren(Run& now, const Node& node) {
    Run::State& state = now.Of(node);
    const Result goesOn = node.kind == Node::Kind::Sequence ? Result::Succeeded : Result::Failed;
    while (state.next < node.children.size()) {
        const Result child = TickNode(now, node.children[state.next]);
        if (now.dropped || child != goesOn) return child;
        ++state.next;
    }
    return goesOn;
}

Result BehaviourTree::TickAll(Run& now, const Node& node) {
    Run::State& state = now.Of(node);
    state.children.resize(node.children.size(), Result::Running);
    bool all = true;
    for (std::size_t i = 0; i < node.children.size(); ++i) {
        if (state.children[i] == Result::Succeeded) continue;
        const Result child = TickNode(now, node.children[i]);
        if (now.dropped || child == Result::Failed) return child;
        state.children[i] = child;
        all = all && child == Result::Succeeded;
    }
    return all ? Result::Succeeded : Result::Running;
}

Result BehaviourTree::TickNode(Run& now, const Node& node) {
    Result result = Result::Running;
    if (node.kind == Node::Kind::Task) {
        result = TickTask(now, node);
    } else if (node.kind == Node::Kind::Parallel) {
        result = TickAll(now, node);
    } else if (node.kind == Node::Kind::Sequence || node.kind == Node::Kind::Selector) {
        result = TickChildren(now, node);
    } else {
        const Result child = TickNode(now, node.children.front());
        if (node.kind == Node::Kind::Invert) {
            result = child == Result::Succeeded ? Result::Failed : child == Result::Failed ? Result::Succeeded : child;
        } else if (child == Result::Failed) {
            result = child;
        } else if (child == Result::Succeeded && !now.dropped) {  // a round a tick, so that none can hang
            if (node.times >= 0 && ++now.Of(node).rounds >= node.times) result = child;
        }
    }
    if (!now.dropped && Ended(result)) now.Restart(node);
    return now.dropped ? Result::Running : result;
}

void BehaviourTree::SetScript(std::shared_ptr<TreeScript> next) {
    Reset();
    run.reset();
    script = std::move(next);
}

void BehaviourTree::Tick() {
    if (!IsActive() || !script) return;
    if (!run || run->script != script) {
        run = std::make_shared<Run>();
        run->script = script;
        run->states.resize(static_cast<std::size_t>(script->nodeCount));
    }
    const std::shared_ptr<Run> now = run;
    now->dropped = false;
    status = Result::Running;
    const Result result = TickNode(*now, now->script->root);
    if (!now->dropped) status = result;
}

void BehaviourTree::Reset() {
    status = Result::Ready;
    if (!run) return;
    run->dropped = true;
    run->Restart(run->script->root);
}

void BehaviourTree::Succeed() {
    Reset();
    status = Result::Succeeded;
}

void BehaviourTree::Describe(Fields& f) {
    FIELDS(script);
    Component::Describe(f);
}

}  // namespace engine
