namespace Norvane;

public static class KStringExtension
{
    public static bool IsNullOrEmpty([NotNullWhen(false)] this string? str) => string.IsNullOrEmpty(str);

    /// <summary>Removes everything before the last occurrence of a text.</summary>
    public static string RemoveUntilString(this string input, string untilString)
    {
        var index = input.LastIndexOf(untilString, StringComparison.Ordinal);
        return index <= 0 ? input : input.Replace(input[..index], "");
    }

    /// <summary>Returns the word with a capital first letter and the rest in lower case.</summary>
    public static string GetFriendlyWord(this string input)
    {
        ArgumentNullException.ThrowIfNull(input);
        if (input.Length == 0) throw new ArgumentException("input cannot be empty", nameof(input));
        return char.ToUpper(input[0]) + input[1..].ToLower();
    }

    public static string CombineWithSeparator(this string?[] array, string? separator) => string.Join(separator, array);
}

public static class KBooleanExtensions
{
    public static bool Not(this bool value) => !value;
}
