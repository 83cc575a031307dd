namespace Norvane;

/// <summary>When a callback ticks: every frame, every physics step, or after the frame's other ticks.</summary>
public enum UpdateMode { Update = 0, FixedUpdate = 1, LateUpdate = 2 }

public interface IUpdateBehaviour : ICastableInterface
{
    event Action onUpdate;
}

public interface IFixedUpdateBehaviour : ICastableInterface
{
    event Action onFixedUpdate;
}

public interface ILateUpdateBehaviour : ICastableInterface
{
    event Action onLateUpdate;
}

/// <summary>The name that accompanies a registration in an update slot.</summary>
public record struct UpdateArgs(string UpdateName);

/// <summary>Offers the named tick slots of an actor.</summary>
public interface IConfiguredUpdateObject : IBindableData
{
    void RegisterConfiguredUpdate(string tag, UpdateArgs args, Action callback);
    void UnregisterConfiguredUpdate(string tag, Action callback);
}

public interface IConfiguredUpdateBehaviour : IConfiguredUpdateObject
{
    void InitializeIfNot();
    /// <summary>Runs a slot of the manually triggered update type.</summary>
    void TriggerUpdate(string tag);
}
