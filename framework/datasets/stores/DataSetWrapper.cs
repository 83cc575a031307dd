namespace Norvane;

/// <summary>The argument of change listeners: the context (null for the global stores), the old data set and the new one.</summary>
public readonly record struct DataChangeArgs<T>(IDataSetContext? Context, T? OldData, T? NewData, bool IsContextEntryRemoving)
    where T : class
{
    public bool IsNewAdded => OldData is null && NewData is not null;
    public bool IsRemoved => OldData is not null && NewData is null;
}

/// <summary>One entry of a store: an owned or shared data set, and the listeners to notify when it is replaced.</summary>
public sealed class DataSetWrapper<T> where T : class
{
    public T? DataSet;
    public Action<DataChangeArgs<T>>? onDataSetChange;
    public bool IsSharedData;

    internal bool Owns => DataSet is not null && !IsSharedData;
    internal bool IsVoid => DataSet is null && onDataSetChange is null;

    internal void Put(T? data, bool isShared)
    {
        DataSet = data;
        IsSharedData = isShared;
    }

    internal void Tell(IDataSetContext? context, T? old, T? now, bool isRemoving) =>
        onDataSetChange?.Invoke(new(context, old, now, isRemoving));
}

/// <summary>Calls the initialize and remove hooks of owned data, if it has them.</summary>
static class Owning
{
    public static void Initialize<T>(T? data, IDataSetContext? context) where T : class =>
        (data as IInitializedDataSet)?.InitializeData(context);

    public static void Remove<T>(T? data, IDataSetContext? context) where T : class =>
        (data as IInitializedDataSet)?.OnRemoveData(context);

    public static void Rejoin<T>(T? data, IDataSetContext? context) where T : class =>
        (data as DataSet)?.Rejoin(context);
}
