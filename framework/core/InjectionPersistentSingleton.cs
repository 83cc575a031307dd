namespace Norvane;

/// <summary>Reports the progress of application start-up. The application flow implements it and shares it globally.</summary>
public interface IApplicationFlowDataSet
{
    /// <summary>Raised when the application has been injected.</summary>
    Action? OnApplicationInjected { get; set; }
    bool IsApplicationInjected { get; set; }
    Action? OnApplicationPrepared { get; set; }
    bool IsApplicationPrepared { get; set; }
}

/// <summary>A singleton that starts in two steps: when it is created, and when the application's data is available.</summary>
public abstract class InjectionPersistentSingleton<T> : PersistentSingleton<T> where T : InjectionPersistentSingleton<T>
{
    [Authored] DSGetter<IApplicationFlowDataSet> _mainData = DSGetter<IApplicationFlowDataSet>.SingleGlobal();
    [Authored] EventField _applicationInjected = new();
    bool _isInjected;

    public bool IsInjected => _isInjected;
    public bool IsApplicationInjected => _mainData.Data is { IsApplicationInjected: true };

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _applicationInjected.Register(null, OnApplicationInjected);
        if (_mainData.TryGetDataSet(null) && IsApplicationInjected) OnApplicationInjected(default);
        else OnInitializeNonInjected();
    }

    protected override void OnInstanceDestroyed()
    {
        base.OnInstanceDestroyed();
        _applicationInjected.Unregister(null, OnApplicationInjected);
        if (IsApplicationInjected) OnInstanceDestroyedInjected();
        else OnInstanceDestroyedNonInjected();
    }

    protected virtual void OnInitializeInjected() { }
    protected virtual void OnInitializeNonInjected() { }
    protected virtual void OnInstanceDestroyedInjected() { }
    protected virtual void OnInstanceDestroyedNonInjected() { }

    void OnApplicationInjected(EventArgs args)
    {
        _mainData.TryGetDataSet(null);
        _isInjected = true;
        OnInitializeInjected();
    }
}
