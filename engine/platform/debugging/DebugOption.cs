using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Text;

namespace Engine;

/// <summary>Adds a property or a method without parameters to the debug page while its component is active in a scene.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class DebugOperationAttribute : Attribute;

/// <summary>Starts a new group of options, with its own heading, at this property or method of an object on the debug page.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
public sealed class DebugGroupAttribute(string title) : Attribute
{
    public string Title => title;
}

/// <summary>A public property or a method without parameters, as shown on the debug page.</summary>
sealed class DebugOption
{
    readonly object _owner;
    readonly PropertyInfo? _property;
    readonly MethodInfo? _operation;

    DebugOption(object owner, MemberInfo member)
    {
        _owner = owner;
        (_property, _operation) = (member as PropertyInfo, member as MethodInfo);
        Name = Spaced(member.Name);
        Group = member.GetCustomAttribute<DebugGroupAttribute>()?.Title;
    }

    /// <summary>The heading for an object whose first option starts no group.</summary>
    public static string TitleOf(object owner) => Spaced(owner.GetType().Name);

    /// <summary>Returns all options of the object, in the order of their declaration.</summary>
    public static List<DebugOption> Of(object owner)
    {
        const BindingFlags open = BindingFlags.Instance | BindingFlags.Public;
        var type = owner.GetType();
        var properties = type.GetProperties(open)
            .Where(property => property.GetMethod is { IsPublic: true } && property.GetIndexParameters().Length == 0);
        var operations = type.GetMethods(open)
            .Where(method => !method.IsSpecialName && !method.IsGenericMethod && method.GetParameters().Length == 0);
        return [.. properties.Concat<MemberInfo>(operations)
            .Where(member => member.DeclaringType!.Assembly != typeof(object).Assembly && member.DeclaringType is { } from
            && from != typeof(Component) && from != typeof(EngineObject))
            .OrderBy(PlaceOf)
            .Select(member => new DebugOption(owner, member))];
    }

    /// <summary>Returns the members with a <see cref="DebugOperationAttribute"/>, in the order of their declaration.</summary>
    public static IEnumerable<DebugOption> MarkedOf(Component owner) => _marked.GetOrAdd(owner.GetType(), static type =>
        [.. type.GetMembers(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(member => member.IsDefined(typeof(DebugOperationAttribute))
            && member is PropertyInfo or MethodInfo { IsSpecialName: false } && (member as MethodInfo)?.GetParameters() is null or [])
            .OrderBy(PlaceOf)])
        .Select(member => new DebugOption(owner, member));

    static readonly ConcurrentDictionary<Type, MemberInfo[]> _marked = new();

    static int PlaceOf(MemberInfo member) => ((member as PropertyInfo)?.GetMethod ?? member).MetadataToken;

    public string Name { get; }

    /// <summary>The title of the group that begins with this option; null if it belongs to the group before.</summary>
    public string? Group { get; }

    /// <summary>The property's type; null for a method.</summary>
    public Type? Type => _property?.PropertyType;
    public bool CanWrite => _property?.SetMethod is { IsPublic: true };
    public bool IsSwitch => Type == typeof(bool) && CanWrite;
    public bool IsChoice => Type is { IsEnum: true } && CanWrite;

    /// <summary>The property's current value, or the exception if it cannot be read.</summary>
    public object? Value
    {
        get
        {
            try { return _property!.GetValue(_owner); }
            catch (TargetInvocationException error) { return error.InnerException; }
        }
    }

    public static string Written(object? value) => value switch
    {
        Exception error => error.Message,
        null => "none",
        Enum => Spaced(value.ToString()!, keepsCapitals: true),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "",
    };

    /// <summary>Sets the property from a text. Does nothing if the text cannot be converted.</summary>
    public void Write(string text)
    {
        try { Write(Convert.ChangeType(text, Type!, CultureInfo.InvariantCulture)); }
        catch (Exception error) when (error is FormatException or OverflowException or InvalidCastException) { }
    }

    public void Write(object value) => Guarded(() => _property!.SetValue(_owner, value));

    public void ChooseNext()
    {
        var values = Enum.GetValues(Type!);
        Write(values.GetValue((Array.IndexOf(values, Value) + 1) % values.Length)!);
    }

    /// <summary>Calls the method, and returns its result if it is a text.</summary>
    public string? Run()
    {
        string? answer = null;
        Guarded(() => answer = _operation!.Invoke(_owner, null) as string);
        return answer;
    }

    void Guarded(Action action)
    {
        try { action(); }
        catch (TargetInvocationException error) { Log.Exception(error.InnerException!, _owner as EngineObject); }
    }

    /// <summary>Converts "RVTicketCount" to "RV ticket count", and "Add10Bombs" to "Add 10 bombs".</summary>
    static string Spaced(string name, bool keepsCapitals = false)
    {
        var text = new StringBuilder();
        for (var i = 0; i < name.Length; i++)
        {
            var (isLast, before) = (i + 1 == name.Length, i > 0 ? name[i - 1] : ' ');
            var endsAcronym = char.IsUpper(before) && !isLast && char.IsLower(name[i + 1]);
            var beginsWord = i > 0
                && (char.IsUpper(name[i]) ? !char.IsUpper(before) || endsAcronym : char.IsDigit(name[i]) && !char.IsDigit(before));
            if (beginsWord) text.Append(' ');
            text.Append(!keepsCapitals && beginsWord && (isLast || !char.IsUpper(name[i + 1])) ? char.ToLowerInvariant(name[i]) : name[i]);
        }
        return text.ToString();
    }
}
