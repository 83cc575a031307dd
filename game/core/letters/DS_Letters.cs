namespace Blastrix;

/// <summary>
/// The letters in the player's mailbox that were sent by the game itself. Any feature can send one, with or without a gift:
/// <code>DS_Letters.GlobalSingle.Send("Season12", "Second place", "You dug past 48 miners.", (coin, 500));</code>
/// </summary>
public class DS_Letters : DataSet<DS_Letters>
{
    /// <summary>If there are more, the oldest ones that have been read are deleted.</summary>
    const int MaxKept = 40;

    /// <summary>From the oldest to the latest.</summary>
    public List<Letter> Letters = [];
    /// <summary>The IDs of all letters that have ever been sent.</summary>
    public HashSet<string> SentIDs = [];
    /// <summary>The claims of letters from the host whose gifts are in this save.</summary>
    public HashSet<string> ClaimedGifts = [];
    /// <summary>Whether the robot's letters that are too late for this player have been excluded.</summary>
    public bool HasLookedBack;

    public event Action? OnLetterSent;

    /// <summary>Saves the letter immediately. Returns false if a letter with this ID has been sent before.</summary>
    /// <param name="gifts">The player receives them by claiming them in the letter.</param>
    public bool Send(string id, string title, string content, params IEnumerable<(ItemKeyProvider Item, int Count)> gifts)
    {
        if (!SentIDs.Add(id)) return false;
        var letter = new Letter { ID = id, Title = title, Content = content };
        foreach (var (item, count) in gifts)
            if (count > 0) letter.Gifts[item.MinimizedKey] = letter.Gifts.GetValueOrDefault(item.MinimizedKey) + count;
        Letters.Add(letter);
        while (Letters.Count > MaxKept && Letters.FindIndex(letter => letter.IsRead) is >= 0 and var oldest) Letters.RemoveAt(oldest);
        SaveData(null);
        OnLetterSent.InvokeSafe();
        return true;
    }
}

/// <summary>A saved letter.</summary>
[Serializable]
public class Letter
{
    public string ID = "";
    public string Title = "";
    public string Content = "";
    /// <summary>Counts by minimized item key.</summary>
    public Dictionary<string, int> Gifts = [];
    public bool IsRead;
}

public class MNF_Letters : TemplateSingleDataManifest<DS_Letters>;
