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

    static readonly Dictionary<Type, List<Entry>> _entries = [];
    static readonly ConcurrentDictionary<Type, Step[]> _plans = new();
    static readonly ConcurrentDictionary<Type, bool> _recordTypes = new();

    static FieldDefaults() => Statics.OnReset(() =>
    {
        _entries.Clear();
        _plans.Clear();
    });

    /// <summary>Sets a field's default for the class and its subclasses. The default of the most derived class wins.</summary>
    public static void Add(Type type, string field, ContentNode value, ValueReader reader)
    {
        if (!_entries.TryGetValue(type, out var own)) _entries[type] = own = [];
        if (own.Find(entry => entry.Field == field) is { } first)
            throw value.Wrong(
                $"Duplicate default for {TypeNames.SimpleName(type)}.{field}, also set in {first.Value.Place}. Remove one of them.");
        own.Add(new(field, value, reader));
        if (!_plans.IsEmpty) _plans.Clear();
    }

    /// <summary>Applies the defaults to a newly constructed object and to the records inside it.</summary>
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

    static Step[] PlanOf(Type type) => _plans.TryGetValue(type, out var known) ? known : _plans[type] = Plan(type, []);

    /// <summary>Returns the fields that have a default, or hold a record with such a field.</summary>
    static Step[] Plan(Type type, HashSet<Type> above)
    {
        var steps = new List<Step>();
        if (!above.Add(type)) return [];
        foreach (var field in FieldTable.ArrayOf(type))
        {
            var value = DefaultOf(type, field);
            if (value is not null || field.IsInlined || HoldsDefaults(field.Type)) steps.Add(new(field, value));
        }
        above.Remove(type);
        return [.. steps];

        bool HoldsDefaults(Type inner) => IsRecord(inner) && (_plans.GetValueOrDefault(inner) ?? Plan(inner, above)).Length > 0;
    }

    static Entry? DefaultOf(Type type, AuthoredField field)
    {
        if (_entries.Count == 0) return null;
        for (var at = type; at is not null; at = at.BaseType)
        {
            if (_entries.TryGetValue(at.IsGenericType ? at.GetGenericTypeDefinition() : at, out var own))
                foreach (var entry in own)
                    if (entry.Field == field.Name) return entry;
            if (at == field.Info.DeclaringType) break;
        }
        return null;
    }

    static bool IsRecord(Type type) => _recordTypes.GetOrAdd(type, static type =>
        !type.IsPrimitive && !type.IsEnum && type != typeof(string) && !type.IsArray && !type.IsInterface && !type.IsAbstract &&
        !typeof(EngineObject).IsAssignableFrom(type) && !typeof(Delegate).IsAssignableFrom(type) &&
        type.Namespace?.StartsWith("System", StringComparison.Ordinal) != true);
}
