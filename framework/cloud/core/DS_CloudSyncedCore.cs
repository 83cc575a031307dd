namespace Norvane;

/// <summary>Base class for the synced core data, which shares one table.</summary>
public abstract class DS_CloudSyncedCore : DS_CloudDatabaseSynced
{
    public override string TableName => "Common";

    /// <summary>Sets the variable, and then raises the event if the value changed.</summary>
    protected void Change<T>(ISyncVar<T> variable, T value, Action<IDataSetContext?, T, T>? changed)
    {
        if (TryChange(variable, value, out var old)) changed?.Invoke(Context, old, value);
    }

    protected void Change<T>(ISyncVar<T> variable, T value, Action<IActor?, T, T>? changed)
    {
        if (TryChange(variable, value, out var old)) changed?.Invoke(Actor, old, value);
    }

    static bool TryChange<T>(ISyncVar<T> variable, T value, out T old)
    {
        old = variable.Value;
        variable.Value = value;
        return !EqualityComparer<T>.Default.Equals(old, value);
    }
}
