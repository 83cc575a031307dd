using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Values that content files give to fields by <c>Class.field</c>. Every new component, asset and record starts with them,
/// also those that code makes during play; clones copy them from their blueprint.
/// </summary>
static class FieldDefaults
{
    sealed record Entry(string Field, ContentNode Value, ValueReader Reader);
    sealed record Step(AuthoredField Field, Entry? Default);

    static readonly Dictionary<Type, List<Entry>> entries = [];
    static readonly ConcurrentDictionary<Type, Step[]> plans = new();

    static FieldDefaults() => Statics.OnReset(() =>
    {
        entries.Clear();
        plans.Clear();
    });

    /// <summary>Sets the default of a field in the class and all that derive from it, the most derived class first; false if it has one.</summary>
    public static bool Add(Type type, string field, ContentNode value, ValueReader reader)
    {
        if (!entries.TryGetValue(type, out var own)) entries[type] = own = [];
        if (own.Exists(entry => entry.Field == field)) return false;
        own.Add(new(field, value, reader));
        plans.Clear();
        return true;
    }

    /// <summary>Gives a thing just constructed its defaults, and so the records inside it.</summary>
    public static object Complete(object made)
    {
        foreach (var step in PlanOf(made.GetType()))
        {
            var value = step.Field.Get(made);
            if (value is null && step.Field.IsInlined && !step.Field.Type.IsAbstract) value = Factory.New(step.Field.Type);
            if (value is not null && IsRecord(value.GetType())) value = Complete(value);
            if (step.Default is { } given)
                try { value = Hooks.RunLoaded(given.Reader.Read(step.Field, given.Value, value, default)); }
                catch (ContentException error) { given.Reader.Report(error); }
            step.Field.Set(made, value);
        }
        return made;
    }

    static Step[] PlanOf(Type type) => plans.TryGetValue(type, out var known) ? known : plans[type] = Plan(type, []);

    /// <summary>The fields that need a hand: those with a default, and those whose records have such fields.</summary>
    static Step[] Plan(Type type, HashSet<Type> above)
    {
        var steps = new List<Step>();
        if (!above.Add(type)) return [];
        foreach (var field in FieldTable.ArrayOf(type))
        {
            var value = DefaultOf(type, field);
            if (value is not null || field.IsInlined || IsRecord(field.Type) && Plan(field.Type, above).Length > 0) steps.Add(new(field, value));
        }
        above.Remove(type);
        return [.. steps];
    }

    static Entry? DefaultOf(Type type, AuthoredField field)
    {
        if (entries.Count == 0) return null;
        for (var at = type; at is not null; at = at.BaseType)
        {
            if (entries.TryGetValue(at.IsGenericType ? at.GetGenericTypeDefinition() : at, out var own))
                foreach (var entry in own)
                    if (entry.Field == field.Name) return entry;
            if (at == field.Info.DeclaringType) break;
        }
        return null;
    }

    static bool IsRecord(Type type) =>
        !type.IsPrimitive && !type.IsEnum && type != typeof(string) && !type.IsArray && !type.IsInterface && !type.IsAbstract &&
        !typeof(EngineObject).IsAssignableFrom(type) && !typeof(Delegate).IsAssignableFrom(type) &&
        type.Namespace?.StartsWith("System", StringComparison.Ordinal) != true;
}
