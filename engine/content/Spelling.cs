namespace Engine;

/// <summary>Suggests what a misspelled name in a content file may have meant.</summary>
static class Spelling
{
    const int MaxTypos = 2, MaxListed = 12;

    /// <summary>Returns a sentence to append to an error: the closest names, or all if they are few, or nothing.</summary>
    public static string Hint(string name, IEnumerable<string> known)
    {
        var all = known.Distinct().ToList();
        var closest = all.GroupBy(other => Distance(other, name)).Where(group => group.Key <= MaxTypos).MinBy(group => group.Key);
        if (closest is not null) return $" Did you mean {string.Join(" or ", closest.Take(3).Select(other => $"\"{other}\""))}?";
        return all.Count is > 0 and <= MaxListed ? $" Expected one of: {string.Join(", ", all)}." : "";
    }

    /// <summary>The edit distance, ignoring case.</summary>
    static int Distance(string a, string b)
    {
        var row = Enumerable.Range(0, b.Length + 1).ToArray();
        for (var i = 1; i <= a.Length; i++)
        {
            var corner = row[0];
            row[0] = i;
            for (var j = 1; j <= b.Length; j++)
            {
                var change = corner + (char.ToLowerInvariant(a[i - 1]) == char.ToLowerInvariant(b[j - 1]) ? 0 : 1);
                corner = row[j];
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
