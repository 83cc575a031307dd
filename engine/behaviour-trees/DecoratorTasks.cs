namespace Engine;

/// <summary>Runs one task and changes its result.</summary>
public abstract class DecoratorTask : BehaviourTask
{
    public BehaviourTask Task = null!;

    private protected override ReadOnlySpan<BehaviourTask> Branches => new(ref Task);

    protected abstract TaskResult Decorate(TaskResult finished);

    protected override TaskResult Tick() => Task.Run() is var result && result == TaskResult.Running ? result : Decorate(result);

    internal override bool Recheck() => Resumes = Task.Recheck();
}

/// <summary>Swaps success and failure.</summary>
public sealed class InvertTask : DecoratorTask
{
    protected override TaskResult Decorate(TaskResult finished) => SuccessIf(finished == TaskResult.Failure);
}

/// <summary>Succeeds regardless of the task's result.</summary>
public sealed class SucceedTask : DecoratorTask
{
    protected override TaskResult Decorate(TaskResult finished) => TaskResult.Success;
}

/// <summary>Restarts its task in the frame after each end, until it is aborted.</summary>
public sealed class RepeatTask : DecoratorTask
{
    protected override TaskResult Decorate(TaskResult finished) => TaskResult.Running;
}
