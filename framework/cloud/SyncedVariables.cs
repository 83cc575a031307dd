using System.Globalization;

namespace Norvane;

/// <summary>Operations on all synced variables of an object, by their cloud names.</summary>
static class SyncedVariables
{
    /// <summary>For duplicate names, the first variable is used.</summary>
    public static Dictionary<string, ISyncVar> ByName(this IEnumerable<(string Name, ISyncVar Variable)> variables)
    {
        var byName = new Dictionary<string, ISyncVar>();
        foreach (var (name, variable) in variables) byName.TryAdd(name, variable);
        return byName;
    }

    /// <summary>Lets the variables notify their owner of changes.</summary>
    public static void Introduce(this Dictionary<string, ISyncVar> variables, ICloudDatabaseSynced owner)
    {
        foreach (var variable in variables.Values)
            if (variable is IContainerSyncDateUpdater updater && updater.SyncedData != owner) updater.IntroduceDatabaseSynced(owner);
    }

    /// <summary>
    /// Sets the variables that are in the fields. Returns false if there are none. If a value has the wrong type, it is logged, and the
    /// variable does not change.
    /// </summary>
    public static bool TakeOver(this Dictionary<string, ISyncVar> variables, Dictionary<string, object?> fields)
    {
        var isFound = false;
        foreach (var (name, value) in fields)
        {
            if (!variables.TryGetValue(name, out var variable)) continue;
            isFound = true;
            try
            {
                variable.BoxedValue = value;
                variable.IsDirty = false;
            }
            catch (Exception error)
            {
                var refused = new SyncVariableInfo(name, value is null ? "null" : ToText(value), variable.ValueTypeName);
                Log.Error($"#CLOUD SYNC | A value from the cloud does not fit. {refused}: {error.Message}");
            }
        }
        return isFound;
    }

    /// <summary>Variables that have changed since they were sent stay marked as changed.</summary>
    public static void MarkUploaded(this Dictionary<string, ISyncVar> variables, Dictionary<string, object?> uploaded)
    {
        foreach (var (name, variable) in variables)
            if (uploaded.TryGetValue(name, out var sent) && AreSame(ToCloudValue(variable.BoxedValue), sent)) variable.IsDirty = false;
    }

    /// <summary>Returns copies, which later changes do not affect.</summary>
    public static IEnumerable<(string Name, object? Value)> ToCloudValues(this IEnumerable<KeyValuePair<string, ISyncVar>> variables) =>
        variables.Select(pair => (pair.Key, ToCloudValue(pair.Value.BoxedValue)));

    static object? ToCloudValue(object? value) => value switch
    {
        Enum member => member.ToString(),
        string => value,
        IDictionary map => map.Keys.Cast<object>().ToDictionary(ToText, key => ToCloudValue(map[key])),
        IEnumerable list => list.Cast<object?>().Select(ToCloudValue).ToList(),
        _ => value,
    };

    static bool AreSame(object? value, object? other) => (value, other) switch
    {
        (null, null) => true,
        (null, _) or (_, null) => false,
        (IDictionary map, IDictionary sent) => map.Count == sent.Count
        && map.Keys.Cast<object>().All(key => sent.Contains(key) && AreSame(map[key], sent[key])),
        (IList list, IList sent) => list.Count == sent.Count
            && list.Cast<object?>().Zip(sent.Cast<object?>()).All(pair => AreSame(pair.First, pair.Second)),
        _ => ToText(value) == ToText(other),
    };

    static string ToText(object value) => Convert.ToString(value, CultureInfo.InvariantCulture)!;
}
