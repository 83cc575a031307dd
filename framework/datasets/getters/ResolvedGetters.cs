using System.Collections.Concurrent;
using System.Reflection;

namespace Norvane;

/// <summary>Marks a getter field that its state resolves against its actor, just before <c>OnGetData</c>.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ResolvedAttribute : Attribute
{
    /// <summary>A missing data set is not an error: the getter is left without data.</summary>
    public bool Optional { get; init; }
}

/// <summary>A getter whose data type the caller need not know.</summary>
public interface IDataGetter
{
    Type DataType { get; }
    DataSetAddressType AddressType { get; }
    DataSetInstallType InstallType { get; }
    GenericKey? DictionaryKey { get; }
    bool IsOptional { get; }

    /// <summary>Tells the getter which field holds it, for its error messages.</summary>
    internal void SetOwner(Component owner, GetterField field);
    internal void Resolve(IDataSetContext? context, bool optional);
}

/// <summary>A field that holds a getter. <see cref="Resolved"/> is null if the class resolves the getter by hand.</summary>
public sealed record GetterField(FieldInfo Info, ResolvedAttribute? Resolved)
{
    static readonly ConcurrentDictionary<Type, GetterField[]> _tables = new();

    /// <summary>The name used in content files.</summary>
    public string Name => Info.GetCustomAttribute<AuthoredAttribute>()?.Name ?? Info.Name.TrimStart('_');

    /// <summary>The getter fields of a type: base classes first, each in declaration order.</summary>
    public static GetterField[] Of(Type type) => _tables.GetOrAdd(type, Read);

    public IDataGetter? GetterOn(object owner) => (IDataGetter?)Info.GetValue(owner);

    static GetterField[] Read(Type type)
    {
        const BindingFlags declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        List<GetterField> fields = type.BaseType is { } parent ? [.. Of(parent)] : [];
        foreach (var field in type.GetFields(declared).OrderBy(field => field.MetadataToken))
        {
            var resolved = field.GetCustomAttribute<ResolvedAttribute>();
            if (field.FieldType.IsAssignableTo(typeof(IDataGetter))) fields.Add(new(field, resolved));
            else if (resolved is not null)
                throw new InvalidOperationException($"{type.Name}.{field.Name} is marked [Resolved], but it is not a getter.");
        }
        return [.. fields];
    }
}

/// <summary>
/// The <see cref="ResolvedAttribute"/> getters of one component. Its fields are read once, so resolving needs no reflection.
/// </summary>
readonly struct ResolvedGetters
{
    readonly (IDataGetter Getter, bool Optional)[] _getters;

    public ResolvedGetters(Component owner)
    {
        var found = HListPool<(IDataGetter, bool)>.Get();
        foreach (var field in GetterField.Of(owner.GetType()))
        {
            if (field.GetterOn(owner) is not { } getter) continue;
            getter.SetOwner(owner, field);
            if (field.Resolved is { } resolved) found.Add((getter, resolved.Optional));
        }
        _getters = [.. found];
        HListPool<(IDataGetter, bool)>.Return(found);
    }

    public void Resolve(IDataSetContext? context)
    {
        foreach (var (getter, optional) in _getters) getter.Resolve(context, optional);
    }
}
