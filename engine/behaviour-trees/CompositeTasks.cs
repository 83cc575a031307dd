namespace Engine;

/// <summary>When the conditions that a composite has passed are checked again.</summary>
[Flags]
public enum Rechecks
{
    Never = 0,
    /// <summary>While a later task of the composite runs.</summary>
    WhileRunning = 1,
    /// <summary>After it has finished, while a later task of its parents runs.</summary>
    AfterEnd = 2,
    Always = WhileRunning | AfterEnd,
}

/// <summary>Base class for composites that run their tasks in order, as long as each returns the given result.</summary>
public abstract class CompositeTask(TaskResult goesOnWith) : BehaviourTask
{
    public Rechecks Rechecks = Rechecks.Always;
    public BehaviourTask[] Tasks = [];
    int _current;
    bool _hasJustMoved;

    private protected override ReadOnlySpan<BehaviourTask> Branches => Tasks;

    protected override void WhenStarted() => (_current, _hasJustMoved) = (0, false);

    protected override TaskResult Tick()
    {
        if (!_hasJustMoved && (Rechecks & Rechecks.WhileRunning) != 0) MoveToChangedAnswer(_current);
        _hasJustMoved = false;
        for (; _current < Tasks.Length && IsRunning; _current++)
            if (Tasks[_current].Run() is var result && result != goesOnWith) return result;
        return goesOnWith;
    }

    protected override void WhenEnded()
    {
        if ((Rechecks & Rechecks.AfterEnd) == 0) LeaveFrom(0);
    }

    internal override bool Recheck() =>
        Resumes = _hasJustMoved = (Rechecks & Rechecks.AfterEnd) != 0 && MoveToChangedAnswer(Math.Min(_current + 1, Tasks.Length));

    bool MoveToChangedAnswer(int finishedCount)
    {
        for (var i = 0; i < finishedCount && Tree.IsPlaying; i++)
        {
            if (!Tasks[i].Recheck()) continue;
            _current = i;
            LeaveFrom(i + 1);
            return true;
        }
        return false;
    }

    void LeaveFrom(int first)
    {
        for (var i = first; i < Tasks.Length; i++) Tasks[i].Leave();
    }
}

/// <summary>Fails with the first task that fails, and succeeds if none does.</summary>
public sealed class SequenceTask() : CompositeTask(TaskResult.Success);

/// <summary>Succeeds with the first task that succeeds, and fails if none does.</summary>
public sealed class SelectorTask() : CompositeTask(TaskResult.Failure);
