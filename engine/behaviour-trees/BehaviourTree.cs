namespace Engine;

/// <summary>Runs a tree of tasks, one tick a frame. The tasks are authored fields, so every clone has its own.</summary>
public sealed class BehaviourTree : Component
{
    [Authored] BehaviourTask _root = null!;
    /// <summary>Whether a root that has finished starts again on the next frame. If not, the tree stops.</summary>
    [Authored] bool _repeats = true;
    [Authored] List<SharedVariable> _variables = [];

    public bool IsPlaying { get; private set; }

    protected internal override void WhenTicked()
    {
        if (IsPlaying && _root.Run() != TaskResult.Running && !_repeats) Stop();
    }

    protected internal override void WhenDisabled() => Stop();

    /// <summary>Starts at the root with the next tick. Does nothing while the tree is playing.</summary>
    public void Play()
    {
        if (IsPlaying) return;
        IsPlaying = true;
        _root.StartTree(this);
    }

    /// <summary>Ends the running task, and then informs all tasks that the tree has stopped.</summary>
    public void Stop()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        _root.Leave();
        _root.StopTree();
    }

    /// <summary>Returns the tree's variable of that name, and throws if it has none of that type.</summary>
    public Shared<T> Variable<T>(string variableName)
    {
        foreach (var variable in _variables)
            if (variable.Name == variableName && variable is Shared<T> typed) return typed;
        throw new KeyNotFoundException($"The tree of {name} has no {typeof(T).Name} variable \"{variableName}\". Add it to its variables.");
    }
}

public abstract class SharedVariable
{
    public string Name = "";
}

/// <summary>
/// A variable of a tree. As the field of a task, it either has the name of such a variable, or no name and its own value.
/// </summary>
public sealed class Shared<T> : SharedVariable
{
    public T? Value = default;

    public Shared<T> In(BehaviourTree tree) => Name.Length > 0 ? tree.Variable<T>(Name) : this;
}
