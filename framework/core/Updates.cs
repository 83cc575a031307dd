namespace Norvane;

/// <summary>The kinds of tick: once a frame, once a physics step, once after all ticks of the frame.</summary>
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

/// <summary>The name given with the registration of an update slot.</summary>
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
    /// <summary>Runs one slot of the kind that ticks only on demand.</summary>
    void TriggerUpdate(string tag);
}
