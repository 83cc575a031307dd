using System.Text;
using System.Text.Json;
using Engine;

namespace Blastrix;

/// <summary>The languages that can have a list of bad words. The names must match those in the lists.</summary>
public enum LanguageCode
{
    all,
    be, bg, ca, cs, cy, da, de, el, en, es, et, eu, fa, fi, fr, gd, gl, hi, hr, hu, hy, id, iss, it, ja, kn, ko, la, lt, lv, mk, ml, mn, mr,
    ms, mt, my, nl, pl, pt, ro, ru, sk, sl, sq, sr, sv, te, th, tr, uk, uz, vi, zu,
}

public enum CensorType { ReplaceWithAsterisks, FirstLetterOnly, RemoveWord }

/// <summary>
/// Finds and censors bad words. Long words are also found inside others; those with up to three letters only as separate words.
/// </summary>
public static class BadWordFilterService
{
    const string Dictionary = "BadWordsDictionary";
    const int LongestWholeWord = 3;

    static readonly Lock _lock = new();
    static readonly HashSet<string> _customWords = new(StringComparer.OrdinalIgnoreCase);
    static volatile bool _initialized;
    /// <summary>Sorted by length, so that a long word is replaced before a shorter one inside it.</summary>
    static string[] _allWordsSorted = [];
    static Dictionary<LanguageCode, string[]> _perLangSorted = [];

    static BadWordFilterService() => Statics.OnReset(() =>
    {
        _customWords.Clear();
        _initialized = false;
    });

    public static bool ContainsBadWord(string? text, LanguageCode language = LanguageCode.all) => FindBadWord(text, language) is not null;

    /// <summary>Returns the first bad word in the text, in lower case; null if there is none.</summary>
    public static string? FindBadWord(string? text, LanguageCode language = LanguageCode.all)
    {
        if (string.IsNullOrEmpty(text)) return null;
        EnsureInitialized();
        var lowerText = text.ToLowerInvariant();
        return _customWords.Concat(GetSortedList(language)).FirstOrDefault(word => IndexOf(lowerText, word, 0) >= 0);
    }

    [return: NotNullIfNotNull(nameof(text))]
    public static string? Filter(string? text, CensorType censorType = CensorType.ReplaceWithAsterisks, LanguageCode language =
        LanguageCode.all)
    {
        if (string.IsNullOrEmpty(text)) return text;
        EnsureInitialized();
        return _customWords.Concat(GetSortedList(language)).Aggregate(text, (censored, word) => ApplyCensor(censored, word, censorType));
    }

    /// <summary>Adds words for all languages, until the game is closed.</summary>
    public static void AddCustomWords(IEnumerable<string>? words)
    {
        foreach (var word in words ?? [])
            if (!string.IsNullOrWhiteSpace(word)) _customWords.Add(Normalize(word));
    }

    public static void RemoveCustomWord(string? word)
    {
        if (!string.IsNullOrWhiteSpace(word)) _customWords.Remove(Normalize(word));
    }

    public static void ClearCustomWords() => _customWords.Clear();

    /// <summary>Reads the lists again. Custom words are kept.</summary>
    public static void Reload()
    {
        lock (_lock) _initialized = false;
        EnsureInitialized();
    }

    static string Normalize(string word) => word.Trim().ToLowerInvariant();

    static void EnsureInitialized()
    {
        if (_initialized) return;
        lock (_lock)
        {
            if (_initialized) return;
            Initialize();
            _initialized = true;
        }
    }

    static void Initialize()
    {
        (_allWordsSorted, _perLangSorted) = ([], []);
        if (Assets.Find<TextAsset>(Dictionary) is not { } dictionary)
        {
            Log.Error("[BadWordFilterService] BadWordsDictionary.json not found in Resources!");
            return;
        }

        var words = new Dictionary<LanguageCode, HashSet<string>>();
        using var lists = JsonDocument.Parse(dictionary.Text);
        foreach (var list in lists.RootElement.EnumerateObject())
        {
            if (!Enum.GetNames<LanguageCode>().Contains(list.Name, StringComparer.OrdinalIgnoreCase))
            {
                Log.Warning($"[BadWordFilterService] Unknown language key in JSON: \"{list.Name}\"");
                continue;
            }
            var language = Enum.Parse<LanguageCode>(list.Name, ignoreCase: true);
            if (!words.TryGetValue(language, out var known)) words[language] = known = [];
            known.UnionWith(list.Value.EnumerateArray().Select(word => word.GetString()).Where(word => !string.IsNullOrWhiteSpace(word))
                .Select(word => Normalize(word!)));
        }
        _allWordsSorted = LongestFirst(words.Values.SelectMany(list => list).Distinct());
        _perLangSorted = words.ToDictionary(list => list.Key, list => LongestFirst(list.Value));
    }

    static string[] LongestFirst(IEnumerable<string> words) => [.. words.OrderByDescending(word => word.Length)];

    static string[] GetSortedList(LanguageCode language) =>
        language == LanguageCode.all ? _allWordsSorted : _perLangSorted.GetValueOrDefault(language) ?? [];

    /// <summary>Returns the next position at which the word counts as a bad word, or -1. Both texts are in lower case.</summary>
    static int IndexOf(string lowerText, string lowerWord, int start)
    {
        while (true)
        {
            var found = lowerText.IndexOf(lowerWord, start, StringComparison.Ordinal);
            if (found < 0 || lowerWord.Length > LongestWholeWord) return found;
            start = found + lowerWord.Length;
            if ((found == 0 || IsWordBoundary(lowerText[found - 1])) && (start == lowerText.Length || IsWordBoundary(lowerText[start])))
                return found;
        }
    }

    static bool IsWordBoundary(char c) => char.IsWhiteSpace(c) || char.IsPunctuation(c) || char.IsSymbol(c);

    static string ApplyCensor(string text, string word, CensorType censorType)
    {
        var lowerText = text.ToLowerInvariant();
        var found = IndexOf(lowerText, word, 0);
        if (found < 0) return text;
        var censored = new StringBuilder(text.Length);
        var start = 0;
        for (; found >= 0; found = IndexOf(lowerText, word, start))
        {
            censored.Append(text, start, found - start);
            if (censorType == CensorType.ReplaceWithAsterisks) censored.Append('*', word.Length);
            else if (censorType == CensorType.FirstLetterOnly) censored.Append(text[found]).Append('*', word.Length - 1);
            start = found + word.Length;
        }
        return censored.Append(text, start, text.Length - start).ToString();
    }
}

public static class BadWordFilterExtensions
{
    public static bool HasBadWord(this string text, LanguageCode language = LanguageCode.all) =>
        BadWordFilterService.ContainsBadWord(text, language);

    public static string CensorBadWords(this string text, CensorType censorType = CensorType.ReplaceWithAsterisks, LanguageCode language =
        LanguageCode.all) =>
            BadWordFilterService.Filter(text, censorType, language);

    public static string? GetFirstBadWord(this string text, LanguageCode language = LanguageCode.all) =>
        BadWordFilterService.FindBadWord(text, language);
}
