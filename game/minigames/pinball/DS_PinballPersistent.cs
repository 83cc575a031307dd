namespace Blastrix;

/// <summary>The prizes that the player has won at each pinball table.</summary>
public class DS_PinballPersistent : DS_CloudDatabaseSynced<DS_PinballPersistent>
{
    /// <summary>The index of the highest prize for each table's ID.</summary>
    [CloudSyncedVariable] public SyncedDictionaryVar<string, int> ClaimedPrizes = new();
    /// <summary>Whether the keeper has introduced himself.</summary>
    public bool IsFirstMetDialogueCompleted;

    /// <summary>Arguments: the table's ID and the index of the prize.</summary>
    public event Action<string, int>? OnPrizeClaimed;

    public override string TableName => "Environment";

    protected override void OnInitializeData(IDataSetContext? context)
    {
        ClaimedPrizes ??= new();
        base.OnInitializeData(context);
    }

    public static string GetPinballID(IActor actor) => actor.ActorID;

    /// <summary>Records the prize, unless it or a higher one has been recorded, and saves.</summary>
    public void SetClaimedPrize(string pinballID, int prizeIndex)
    {
        if (GetCollectedPrizeIndex(pinballID) >= prizeIndex) return;
        ClaimedPrizes[pinballID] = prizeIndex;
        OnPrizeClaimed?.Invoke(pinballID, prizeIndex);
        SaveData(null);
    }

    /// <summary>Returns -1 if no prize has been won.</summary>
    public int GetCollectedPrizeIndex(string pinballID) => ClaimedPrizes.TryGetValue(pinballID, out var index) ? index : -1;
    public int GetCollectedPrizeIndex(IActor actor) => GetCollectedPrizeIndex(GetPinballID(actor));

    public bool IsAnyPrizeClaimed(string pinballID) => ClaimedPrizes.ContainsKey(pinballID);
    public bool IsAnyPrizeClaimed(IActor actor) => IsAnyPrizeClaimed(GetPinballID(actor));

    public bool HasCollectedAll(string pinballID, int prizeCount) => IsAnyPrizeClaimed(pinballID)
        && GetCollectedPrizeIndex(pinballID) >= prizeCount - 1;
}

public class MNF_PinballPersistent : TemplateSingleDataManifest<DS_PinballPersistent>;
