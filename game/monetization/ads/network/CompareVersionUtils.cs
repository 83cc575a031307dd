namespace Blastrix;

/// <summary>Compares the version strings of ad network adapters.</summary>
public static class CompareVersionUtils
{
    public enum VersionComparisonResult { Lesser = -1, Equal = 0, Greater = 1 }

    /// <summary>Compares versions such as "1.10" or "2.0-beta3". Parts that are missing or not a number count as 0.</summary>
    public static VersionComparisonResult CompareVersions(string versionA, string versionB)
    {
        var (a, betaA) = SplitBeta(versionA);
        var (b, betaB) = SplitBeta(versionB);
        if (a == b) return Compare(betaA ?? long.MaxValue, betaB ?? long.MaxValue);

        var (piecesA, piecesB) = (a.Split('.'), b.Split('.'));
        for (var i = 0; i < Math.Max(piecesA.Length, piecesB.Length); i++)
        {
            var result = Compare(Number(piecesA.ElementAtOrDefault(i)), Number(piecesB.ElementAtOrDefault(i)));
            if (result != VersionComparisonResult.Equal) return result;
        }
        return VersionComparisonResult.Equal;
    }

    /// <summary>Compares strings such as "android_1.0_ios_2.0". The first one is greater if it is newer on either platform.</summary>
    public static VersionComparisonResult CompareEngineMediationVersions(string versionA, string versionB)
    {
        if (versionA == versionB) return VersionComparisonResult.Equal;
        return IsAhead("android") || IsAhead("ios") ? VersionComparisonResult.Greater : VersionComparisonResult.Lesser;

        bool IsAhead(string platform) => VersionFor(platform, versionA) is { } a
            && (VersionFor(platform, versionB) is not { } b || CompareVersions(a, b) == VersionComparisonResult.Greater);
    }

    static (string Version, long? Beta) SplitBeta(string version) =>
        version.Split("-beta") is [var release, var beta, ..] ? (release, Number(beta)) : (version, null);

    static string? VersionFor(string platform, string versions) =>
        versions.Split('_').SkipWhile(piece => piece != platform).ElementAtOrDefault(1);
    static long Number(string? text) => int.TryParse(text, out var number) ? number : 0;
    static VersionComparisonResult Compare(long a, long b) => (VersionComparisonResult)Math.Sign(a.CompareTo(b));
}
