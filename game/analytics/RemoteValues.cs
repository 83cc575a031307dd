using System.Globalization;
using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>
/// Values for tuning the game without a new version, with their defaults from the content. A backend can override them. They are stored in
/// <see cref="DS_Firebase"/> and arrive as text.
/// </summary>
public class RemoteValues : DataAsset
{
    [Authored] Dictionary<string, string> _values = [];

    static DS_Firebase Received => GlobalDataSets.GetDataSet<DS_Firebase>();

    public void Use()
    {
        var values = new JsonObject();
        foreach (var (name, text) in _values) values[name] = text;
        Received.Receive(values);
    }

    /// <summary>Returns the value as text, or null to keep the game's own value.</summary>
    public static string? Read(string key)
    {
        var text = (Received.RemoteData as JsonObject)?[key]?.ToString() ?? "";
        Log.Info("Remote value from GA received : " + text);
        if (text.Length > 0) return text;
        Log.Info("GA Remote Config : Remote value is null, default value is used");
        return null;
    }

    /// <summary>Returns the fallback if there is no value or it cannot be parsed.</summary>
    public static T Read<T>(string key, T fallback) where T : notnull
    {
        if (Read(key) is not { } text) return fallback;
        try
        {
            var value = (T)Parse(typeof(T), text)!;
            if (value is not string) Report(typeof(T), key, value);
            return value;
        }
        catch (Exception error) when (error is FormatException or OverflowException)
        {
            Complain(error);
            return fallback;
        }
    }

    /// <summary>Writes the value to a variable of any of the four types. If it cannot be parsed, the variable keeps its value.</summary>
    /// <param name="takesNumbers">If true, a bool can also be written as a number.</param>
    public static void Apply(IDataSetVarGetter getter, bool takesNumbers)
    {
        var (key, variable) = (getter.DictionaryKey!.ID, getter.BoxedVariable!);
        if (Read(key) is not { } text) return;
        try
        {
            var value =
                takesNumbers && variable.ValueType == typeof(bool) && int.TryParse(text, CultureInfo.InvariantCulture, out var number)
                    ? number != 0 : Parse(variable.ValueType, text);
            if (value is null) return;
            variable.BoxedValue = value;
            Report(variable.ValueType, key, value);
        }
        catch (Exception error) when (error is FormatException or OverflowException) { Complain(error); }
    }

    /// <summary>Waits for the values and one more frame, then calls back with whether they arrived in time.</summary>
    public static IEnumerator GameAnalyticsFetchWait(float seconds, Action<bool> answer)
    {
        for (var timer = new Timer(seconds); !Received.IsRemoteConfigFetchAndReady && !timer.IsFinished;)
        {
            timer.Tick();
            yield return null;
        }
        yield return null;
        answer(Received.IsRemoteConfigFetchAndReady);
    }

    static object? Parse(Type type, string text) =>
        type == typeof(string) ? text
        : type == typeof(int) ? int.Parse(text, CultureInfo.InvariantCulture)
        : type == typeof(float) ? float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture)
        : type == typeof(bool) ? bool.Parse(text)
        : null;

    static void Report(Type type, string key, object value)
    {
        var kind = type == typeof(int) ? "int" : type == typeof(float) ? "float" : type == typeof(bool) ? "bool" : "string";
        Log.Info(string.Create(CultureInfo.InvariantCulture, $"GA Remote Config: Setting {kind} {key} - new value = {value}"));
    }

    static void Complain(Exception error) => Log.Error("something went wrong while fetching remote value, " + error.Message);
}
