using System.Globalization;

namespace Blastrix;

/// <summary>The public profile of a player: the user, a row of a leaderboard, or a generated opponent.</summary>
/// <remarks>The names of the authored fields are part of the save format.</remarks>
public class BlastrixPlayerInformation
{
    const int LongestName = 20;

    // Characters with a special meaning in rich text, file formats or chat commands.
    static readonly char[] _removedFromNames = [.. "\"'<>&%$#@!*()+={}[]|\\/^~`"];

    [Authored] string _id = "";
    [Authored] string _name = "";
    [Authored] int _avatarBlastrixIndex = -1;
    [Authored] string _countryKey = "";
    [Authored] string _selectedBadgeId = "";
    [Authored] int _selectedTitleIndex = -1;
    [Authored] int _currentTitleIndex = -1;
    [Authored] bool _isVIP;
    bool _isElite;

    // Raised with the old and the new value.
    public event Action<string, string>? onIDChanged;
    public event Action<string, string>? onNameChanged;
    public event Action<int, int>? onAvatarBlastrixIndexChanged;
    public event Action<string, string>? onCountryKeyChanged;
    public event Action<string, string>? onSelectedBadgeIdChanged;
    public event Action<int, int>? onSelectedTitleIndexChanged;
    public event Action<int, int>? onCurrentTitleIndexChanged;
    // Raised with the record and the new value.
    public event Action<BlastrixPlayerInformation, bool>? onIsVIPChanged;
    public event Action<BlastrixPlayerInformation, bool>? onIsEliteChanged;

    public string ID { get => _id; set => Change(ref _id, value, onIDChanged); }

    /// <summary>Always validated. The event is also raised if validating results in the old name.</summary>
    public string Name
    {
        get => _name;
        set
        {
            if (_name == value) return;
            var old = _name;
            _name = ValidatePlayerName(value);
            onNameChanged?.Invoke(old, _name);
        }
    }

    /// <summary>The name for display, because a player can have an empty one.</summary>
    public string ShownName => string.IsNullOrWhiteSpace(_name) ? "Nameless" : _name;

    /// <summary>An index into <see cref="DS_PlayerDB.AvailableAvatarBlastrixItems"/>.</summary>
    public int AvatarBlastrixIndex
    {
        get => _avatarBlastrixIndex;
        set => Change(ref _avatarBlastrixIndex, value, onAvatarBlastrixIndexChanged);
    }

    /// <summary>The minimized key of a country item.</summary>
    public string CountryKey { get => _countryKey; set => Change(ref _countryKey, value, onCountryKeyChanged); }

    /// <summary>The badge that is shown next to the name.</summary>
    public string SelectedBadgeId { get => _selectedBadgeId; set => Change(ref _selectedBadgeId, value, onSelectedBadgeIdChanged); }

    /// <summary>The title that the player has selected.</summary>
    public int SelectedTitleIndex
    {
        get => _selectedTitleIndex;
        set => Change(ref _selectedTitleIndex, value, onSelectedTitleIndexChanged);
    }

    /// <summary>The highest title that the player has reached.</summary>
    public int CurrentTitleIndex { get => _currentTitleIndex; set => Change(ref _currentTitleIndex, value, onCurrentTitleIndexChanged); }

    public bool IsVIP
    {
        get => _isVIP;
        set
        {
            if (_isVIP == value) return;
            _isVIP = value;
            onIsVIPChanged?.Invoke(this, value);
        }
    }

    public bool IsElite
    {
        get => _isElite;
        set
        {
            if (_isElite == value) return;
            _isElite = value;
            onIsEliteChanged?.Invoke(this, value);
        }
    }

    /// <summary>Trims and shortens a name, and removes invalid characters.</summary>
    public static string ValidatePlayerName(string? name) => Clean((name ?? "").Trim());

    /// <summary>Like <see cref="ValidatePlayerName"/>, but for text that is being typed, where a trailing space is allowed.</summary>
    public static string CleanWhileTyping(string name) => Clean(name.TrimStart());

    static string Clean(string name) => string.Concat(
        Shorten(name).Replace("\n", "").Replace("\r", "").Replace("\t", "").Replace("  ", " ").Split(_removedFromNames));

    // An emoji can consist of several chars, and a part of it could not be displayed or saved.
    static string Shorten(string name)
    {
        if (name.Length <= LongestName) return name;
        for (var length = 0; ;)
        {
            var next = length + StringInfo.GetNextTextElementLength(name, length);
            if (next > LongestName) return name[..length];
            length = next;
        }
    }

    static void Change<T>(ref T field, T value, Action<T, T>? onChanged)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        var old = field;
        field = value;
        onChanged?.Invoke(old, value);
    }
}
