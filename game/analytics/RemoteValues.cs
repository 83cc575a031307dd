using System.Globalization;

namespace Blastrix;

/// <summary>
/// Values by which the game can be tuned without a new version. They come as texts, here from a file of the content, as soon
/// as the game has asked for them.
/// </summary>
public class RemoteValues : DataAsset
{
    static RemoteValues? _current;

    [Authored] Dictionary<string, string> _values = [];

    static RemoteValues() => Statics.OnReset(() =>
    {
        _current = null;
        Updated = null;
    });

    /// <summary>New values are there.</summary>
    public static event Action? Updated;
    public static bool AreReady => _current is not null;

    public static void Use(RemoteValues? values)
    {
        if (values is null) return;
        _current = values;
        Updated.InvokeSafe();
    }

    /// <summary>The value's text, or none where the game's own value is to stay.</summary>
    public static string? Read(string key)
    {
        var text = _current?._values.GetValueOrDefault(key) ?? "";
        Log.Info("Remote value from GA received : " + text);
        if (text.Length > 0) return text;
        Log.Info("GA Remote Config : Remote value is null, default value is used");
        return null;
    }

    /// <summary>The value, or the other one where there is none or it makes no sense.</summary>
    public static T Read<T>(string key, T otherwise) where T : notnull
    {
        if (Read(key) is not { } text) return otherwise;
        try
        {
            var value = (T)Parse(typeof(T), text)!;
            if (value is not string) Tell(typeof(T), key, value);
            return value;
        }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            Complain(error);
            return otherwise;
        }
    }

    /// <summary>Writes the value into a variable of any of the four types; whatever makes no sense leaves it as it is.</summary>
    /// <param name="takesNumbers">Whether a switch can also be written as a number.</param>
    public static void Apply(IDataSetVarGetter getter, bool takesNumbers)
    {
        var (key, variable) = (getter.DictionaryKey!.ID, getter.BoxedVariable!);
        if (Read(key) is not { } text) return;
        try
        {
            var value = takesNumbers && variable.ValueType == typeof(bool) && int.TryParse(text, CultureInfo.InvariantCulture, out var number)
                ? number != 0 : Parse(variable.ValueType, text);
            if (value is null) return;
            variable.BoxedValue = value;
            Tell(variable.ValueType, key, value);
        }
        catch (Exception error) when (error is FormatException or OverflowException) { Complain(error); }
    }

    /// <summary>Waits for the values, and a frame more; answers whether they came in time.</summary>
    public static IEnumerator GameAnalyticsFetchWait(float seconds, Action<bool> answer)
    {
        for (var timer = new Timer(seconds); !AreReady && !timer.IsFinished;)
        {
            timer.Tick();
            yield return null;
        }
        yield return null;
        answer(AreReady);
    }

    static object? Parse(Type type, string text) =>
        type == typeof(string) ? text
        : type == typeof(int) ? int.Parse(text, CultureInfo.InvariantCulture)
        : type == typeof(float) ? float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture)
        : type == typeof(bool) ? bool.Parse(text)
        : null;

    static void Tell(Type type, string key, object value)
    {
        var kind = type == typeof(int) ? "int" : type == typeof(float) ? "float" : type == typeof(bool) ? "bool" : "string";
        Log.Info(string.Create(CultureInfo.InvariantCulture, $"GA Remote Config: Setting {kind} {key} - new value = {value}"));
    }

    static void Complain(Exception error) => Log.Error("something went wrong while fetching remote value, " + error.Message);
}
