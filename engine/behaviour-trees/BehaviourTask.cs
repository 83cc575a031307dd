namespace Engine;

public enum TaskResult { Running, Success, Failure }

/// <summary>
/// A node of a <see cref="BehaviourTree"/>. Derive actions from this class, and conditions from <see cref="ConditionTask"/>.
/// </summary>
public abstract class BehaviourTask
{
    bool _isEntered;

    public BehaviourTree Tree { get; private set; } = null!;

    /// <summary>True between the task's start and its end.</summary>
    protected bool IsRunning { get; private set; }

    /// <summary>Set when a condition in this finished task has changed its result. The next run continues from there.</summary>
    private protected bool Resumes { get; set; }

    private protected virtual ReadOnlySpan<BehaviourTask> Branches => [];

    protected virtual void WhenTreeStarted() { }
    protected virtual void WhenStarted() { }
    protected abstract TaskResult Tick();
    /// <summary>Also called when the task is aborted.</summary>
    protected virtual void WhenEnded() { }
    /// <summary>
    /// Called after the end, when the task can no longer be checked again. Conditions unsubscribe from their events here.
    /// </summary>
    protected virtual void WhenBranchLeft() { }
    protected virtual void WhenTreeStopped() { }

    protected static TaskResult SuccessIf(bool isTrue) => isTrue ? TaskResult.Success : TaskResult.Failure;

    internal void StartTree(BehaviourTree tree)
    {
        Tree = tree;
        WhenTreeStarted();
        foreach (var branch in Branches) branch.StartTree(tree);
    }

    internal void StopTree()
    {
        foreach (var branch in Branches) branch.StopTree();
        WhenTreeStopped();
    }

    internal virtual TaskResult Run()
    {
        if (Resumes) (Resumes, IsRunning) = (false, true);
        else if (!IsRunning)
        {
            Leave();
            IsRunning = _isEntered = true;
            WhenStarted();
        }
        // Any hook may stop the tree.
        if (!IsRunning) return TaskResult.Failure;
        var result = Tick();
        if (result != TaskResult.Running) End();
        return result;
    }

    /// <summary>Checks the conditions in a finished task again. Returns true if one has changed its result.</summary>
    internal virtual bool Recheck() => false;

    /// <summary>Aborts the running tasks in this branch, innermost first, and discards the branch's results.</summary>
    internal void Leave()
    {
        if (!_isEntered) return;
        _isEntered = Resumes = false;
        foreach (var branch in Branches) branch.Leave();
        End();
        WhenBranchLeft();
    }

    void End()
    {
        if (!IsRunning) return;
        IsRunning = false;
        WhenEnded();
    }
}

/// <summary>
/// Base class for conditions. A condition is checked again in each tick while a later task runs, and aborts that task if the result
/// changes.
/// </summary>
public abstract class ConditionTask : BehaviourTask
{
    TaskResult _answer;

    /// <summary>True while the finished condition is checked again. Returning "running" then has no effect.</summary>
    protected bool IsRechecking { get; private set; }

    internal sealed override TaskResult Run()
    {
        if (!Resumes) return _answer = base.Run();
        Resumes = false;
        return _answer;
    }

    internal sealed override bool Recheck()
    {
        TaskResult now;
        IsRechecking = true;
        try { now = Tick(); }
        finally { IsRechecking = false; }
        if (now == TaskResult.Running || now == _answer || !Tree.IsPlaying) return false;
        _answer = now;
        return Resumes = true;
    }
}

/// <summary>Succeeds after a time between the two bounds, in game seconds.</summary>
public sealed class WaitTask : BehaviourTask
{
    public Vector2 Seconds = Vector2.One;
    float _endTime;

    protected override void WhenStarted() => _endTime = Clock.Now + Chance.Range(Seconds.X, Seconds.Y);
    protected override TaskResult Tick() => Clock.Now < _endTime ? TaskResult.Running : TaskResult.Success;
}
