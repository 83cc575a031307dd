namespace Backend;

/// <summary>The limits for a player's stored data and for wrong passwords.</summary>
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

    /// <summary>Wrong passwords for a name from the same address. After that, only this address is refused.</summary>
    public const int TriesPerAddress = 10;
    public static readonly TimeSpan TriesPerAddressTime = TimeSpan.FromMinutes(15);

    /// <summary>Wrong passwords for a name from all addresses.</summary>
    public const int TriesPerName = 200;
    public static readonly TimeSpan TriesPerNameTime = TimeSpan.FromHours(1);

    /// <summary>A session ends if it has not been used for this long.</summary>
    public static readonly TimeSpan SessionTime = TimeSpan.FromDays(365);
}
