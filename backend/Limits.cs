namespace Backend;

/// <summary>How much one player may store, and how often somebody may guess a password.</summary>
public static class Limits
{
    public const int DocumentBytes = 1 << 20;
    public const int DocumentsPerPlayer = 100;

    public const int FileBytes = 10 << 20;
    public const int FilesPerPlayer = 300;
    public const long FileBytesPerPlayer = 200L << 20;

    public const int ShortestPassword = 8;
    public const int LongestPassword = 200;
    public const int LongestName = 100;

    /// <summary>Wrong passwords for one name from one address. Then only that address is refused.</summary>
    public const int TriesPerAddress = 10;
    public static readonly TimeSpan TriesPerAddressTime = TimeSpan.FromMinutes(15);

    /// <summary>Wrong passwords for one name from everywhere.</summary>
    public const int TriesPerName = 200;
    public static readonly TimeSpan TriesPerNameTime = TimeSpan.FromHours(1);

    /// <summary>A session ends when nobody has used it for so long.</summary>
    public static readonly TimeSpan SessionTime = TimeSpan.FromDays(365);
}
