namespace Norvane;

/// <summary>Stores and owns an array of data sets of a type per context.</summary>
public static class DataSetArrayRegistry<T> where T : class
{
    static readonly LeanDictionary<IDataSetContext, T[]> _data = new(ReferenceEqualityComparer.Instance);

    static DataSetArrayRegistry() => Statics.OnReset(_data.Clear);

    public static IReadOnlyDictionary<IDataSetContext, T[]> Data => _data.ToDictionary();

    /// <summary>Throws if the context has no array or no such element.</summary>
    public static T Get(IDataSetContext main, int index) => _data[main]![index];

    public static bool ContainsData(IDataSetContext main) => _data.ContainsKey(main);

    /// <summary>Adds the context's array; throws if it already has one.</summary>
    public static void AddData(IDataSetContext main, T[] dataArray)
    {
        foreach (var data in dataArray) Owning.Initialize(data, main);
        _data.Add(main, dataArray);
        main.requestRemoveData += OnRequestRemoveData;
        foreach (var data in dataArray) Owning.Rejoin(data, main);
    }

    /// <summary>Appends to the context's array; throws if it has none.</summary>
    public static void AddDataElement(IDataSetContext main, T data)
    {
        var present = _data[main]!;
        Owning.Initialize(data, main);
        _data[main] = [.. present, data];
        Owning.Rejoin(data, main);
    }

    internal static bool TryGet(IDataSetContext main, int index, [NotNullWhen(true)] out T? data)
    {
        data = _data.TryGetValue(main, out var all) && (uint)index < (uint)all.Length ? all[index] : null;
        return data is not null;
    }

    static void OnRequestRemoveData(IDataSetContext main)
    {
        main.requestRemoveData -= OnRequestRemoveData;
        if (!_data.TryGetValue(main, out var all)) return;
        foreach (var data in all) Owning.Remove(data, main);
        _data.Remove(main);
    }
}
