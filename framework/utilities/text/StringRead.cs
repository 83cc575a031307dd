using System.Globalization;

namespace Norvane;

/// <summary>
/// Reads flags and named values from one line. The entries are separated by bars, as in <c>flag*Boss|f*speed=2.5|s*title=Deep</c>. The
/// letter before the star is the type: f, i, b or s.
/// </summary>
public static class StringRead
{
    const string Flag = "flag*", Float = "f*", Int = "i*", Bool = "b*", Text = "s*";

    public static string[] GetFlags(string original) =>
        [.. original.Split('|').Where(entry => entry.Contains(Flag)).Select(entry => entry.Split('*')[1])];

    public static bool ContainsFlag(string original, string checkedFlag) => GetFlags(original).ConditionExists(flag => flag == checkedFlag);

    // The name must include its prefix. For duplicate names, the last entry is used.

    public static bool GetFloat(string original, string name, out float value) => TryGet(original, Float, name, ParseFloat, 0, out value);
    public static bool GetInt(string original, string name, out int value) => TryGet(original, Int, name, ParseInt, 0, out value);
    public static bool GetBool(string original, string name, out bool value) => TryGet(original, Bool, name, bool.Parse, false, out value);
    public static bool GetString(string original, string name, out string value) => TryGet(original, Text, name, ParseText, "", out value);

    // These return all entries of one type, in order and without their prefix.

    public static void GetAllFloats(string original, out string[] names, out float[] values) =>
        GetAll(original, Float, ParseFloat, out names, out values);
    public static void GetAllInts(string original, out string[] names, out int[] values) =>
        GetAll(original, Int, ParseInt, out names, out values);
    public static void GetAllBools(string original, out string[] names, out bool[] values) =>
        GetAll(original, Bool, bool.Parse, out names, out values);
    public static void GetAllStrings(string original, out string[] names, out string[] values) =>
        GetAll(original, Text, ParseText, out names, out values);

    public static Dictionary<string, float> GetAllFloats(string original) => ToDictionary(original, Float, ParseFloat);
    public static Dictionary<string, int> GetAllInts(string original) => ToDictionary(original, Int, ParseInt);
    public static Dictionary<string, bool> GetAllBools(string original) => ToDictionary(original, Bool, bool.Parse);
    public static Dictionary<string, string> GetAllStrings(string original) => ToDictionary(original, Text, ParseText);

    /// <summary>Returns all entries with a value, including their prefix, with the values as text.</summary>
    public static void GetAllTyped(string original, out string[] names, out string[] values) =>
        GetAll(original, "", ParseText, out names, out values);
    public static Dictionary<string, string> GetAllTyped(string original) => ToDictionary(original, "", ParseText);

    public static string ConstructFloat(string floatName, float value) =>
        $"{Float}{floatName}={value.ToString(CultureInfo.InvariantCulture)}";
    public static string ConstructInt(string intName, int value) => $"{Int}{intName}={value.ToString(CultureInfo.InvariantCulture)}";
    public static string ConstructBool(string boolName, bool value) => $"{Bool}{boolName}={value}";
    public static string ConstructString(string stringName, string value) => $"{Text}{stringName}={value}";

    // Use the invariant culture: with a decimal comma, 2.5 would be read as 25.
    static float ParseFloat(string text) => float.Parse(text, CultureInfo.InvariantCulture);
    static int ParseInt(string text) => int.Parse(text, CultureInfo.InvariantCulture);
    static string ParseText(string text) => text;

    static bool TryGet<T>(string original, string prefix, string name, Func<string, T> parse, T missing, out T value)
    {
        var match = Entries(original, prefix).LastOrDefault(entry => entry.Name == name);
        value = match.Name is null ? missing : parse(match.Value);
        return match.Name is not null;
    }

    static void GetAll<T>(string original, string prefix, Func<string, T> parse, out string[] names, out T[] values)
    {
        var entries = Entries(original, prefix).ToArray();
        names = [.. entries.Select(entry => prefix == "" ? entry.Name : entry.Name.Replace(prefix, ""))];
        values = [.. entries.Select(entry => parse(entry.Value))];
    }

    static Dictionary<string, T> ToDictionary<T>(string original, string prefix, Func<string, T> parse)
    {
        GetAll(original, prefix, parse, out var names, out var values);
        var dictionary = new Dictionary<string, T>();
        for (var i = 0; i < names.Length; i++) dictionary[names[i]] = values[i];
        return dictionary;
    }

    // Skips entries without "=", and ignores everything after a second "=".
    static IEnumerable<(string Name, string Value)> Entries(string original, string prefix) =>
        from entry in original.Split('|')
        let parts = entry.Split('=')
        where parts.Length > 1 && parts[0].Contains(prefix)
        select (parts[0], parts[1]);
}
