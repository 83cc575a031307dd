/*
 * Keeps two values of a timed boost in step: RemainingTime on the shared instance, and
 * SecondsLeft, from which the boost is restored. OnApplicationPrepare restores saved boosts,
 * handles tokens that are already owned, and starts the routine that takes the seconds. Later
 * tokens arrive through OnItemChanged, which uses up temporary ones in Consume and switches
 * unlimited boosts with their count. Separately, OnItemObtainShowRequest takes the tokens out of a
 * request and shows their panels one after another.
 */
namespace Blastrix;

/// <summary>
/// Converts boost tokens to global boosts. Temporary tokens become saved seconds, which pass in game time, also at the base. Unlimited
/// tokens stay in the inventory.
/// </summary>
public class SAB_ControlBoostTokens : InventoryBoostBehaviour
{
    static readonly Wait OneSecond = Wait.Seconds(1);

    [Authored] ItemRepresentationList _boostTokenList;
    /// <summary>One for each boost key. "{DURATION}" in a description is replaced by the remaining minutes.</summary>
    [Authored] BoostInstanceData[] _timedBoostInstances = [];
    [Authored] BoostInstanceData[] _infiniteBoostInstances = [];
    readonly Dictionary<BoostInstanceData, string> _initialDescriptionTexts = [];
    DS_BlastrixBoostGlobalPersistent _boostGlobalPersistent = null!;

    SyncedDictionaryVar<string, int> SecondsLeft => _boostGlobalPersistent.ActiveBoostsTimeDictionary;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _boostGlobalPersistent = DS_BlastrixBoostGlobalPersistent.GlobalSingle;
        foreach (var boost in _timedBoostInstances)
        {
            // Keep the authored text before Restore overwrites it, because Describe needs the
            // placeholder each time.
            _initialDescriptionTexts[boost] = boost.ObtainedPanelDescription;
            if (SecondsLeft.TryGetValue(boost.BoostKey.ID, out var seconds)) Restore(boost, seconds);
        }
        foreach (var tokenKey in _boostTokenList.KeyDictionary.Keys)
        {
            // Include temporary tokens, because a purchase can be delivered before the application is prepared.
            if (Inventory.GetItemCount(tokenKey) is > 0 and var count) OnItemChanged(tokenKey, 0, count);
            // Register after handling the owned tokens, so that setting their count to 0 does not
            // call back for this key.
            Inventory.RegisterItemChange(tokenKey, OnItemChanged);
        }
        StartRoutine(ContinuousCheck());
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        if (_boostGlobal is null) return;
        foreach (var tokenKey in _boostTokenList.KeyDictionary.Keys) Inventory.UnregisterItemChange(tokenKey, OnItemChanged);
        // SecondsLeft keeps its entries, so the next preparation can restore the boosts.
        foreach (var boost in _infiniteBoostInstances.Concat(_timedBoostInstances)) _boostGlobal.RemoveBoostInstance(boost);
    }

    public BoostInstanceData? GetTimedBoostInstance(string boostKeyID) =>
        Array.Find(_timedBoostInstances, boost => boost.BoostKey.ID == boostKeyID);
    public BoostInstanceData? GetInfiniteBoostInstance(string boostKeyID) =>
        Array.Find(_infiniteBoostInstances, boost => boost.BoostKey.ID == boostKeyID);

    void Restore(BoostInstanceData boost, int seconds)
    {
        boost.MaxDuration = boost.RemainingTime = seconds;
        boost.ObtainedPanelDescription = Describe(boost);
        _boostGlobal.AddBoostInstance(boost);
    }

    /// <summary>
    /// Rounds to whole minutes: 600 seconds give 10, and 20 seconds give 0.
    /// </summary>
    string Describe(BoostInstanceData boost) =>
        _initialDescriptionTexts[boost].Replace("{DURATION}", (boost.RemainingTime / 60).RoundToInt().ToString());

    IEnumerator ContinuousCheck()
    {
        while (true)
        {
            // Loops over the authored array, so TakeSecond can remove entries from SecondsLeft
            // meanwhile.
            foreach (var boost in _timedBoostInstances)
                if (SecondsLeft.ContainsKey(boost.BoostKey.ID)) TakeSecond(boost);
            yield return OneSecond;
        }
    }

    void TakeSecond(BoostInstanceData boost)
    {
        // With 1 second left the result is 0, so the boost ends. RemainingTime stays at 0, and the
        // next token adds to that.
        if (--boost.RemainingTime > 0)
        {
            SecondsLeft[boost.BoostKey.ID] = boost.RemainingTime.RoundToInt();
            _boostGlobal.AddBoostInstance(boost);
            return;
        }
        SecondsLeft.Remove(boost.BoostKey.ID);
        _boostGlobal.RemoveBoostInstance(boost);
    }

    void OnItemChanged(string itemKey, int oldCount, int newCount)
    {
        if (TokenOf(itemKey) is not { } token) return;
        // The difference is the number of new tokens: a change from 0 to 2 consumes 2.
        if (!token.IsInfiniteToken) Consume(itemKey, token, newCount - oldCount);
        else if (GetInfiniteBoostInstance(token.BoostKey.ID) is { } boost)
        {
            if (newCount > 0) AddOwned(boost);
            else _boostGlobal.RemoveBoostInstance(boost);
        }
    }

    DS_BoostTokenItem? TokenOf(string itemKey) =>
        _boostTokenList.DSContextDictionary.GetValueOrDefault(itemKey)?.TryGetDataSet<DS_BoostTokenItem>();

    void Consume(string itemKey, DS_BoostTokenItem token, int count)
    {
        // Setting the count to 0 below calls this method again.
        if (count <= 0) return;
        // Two tokens of 15 minutes give 2 * 15 * 60 = 1800 seconds.
        var (id, seconds) = (token.BoostKey.ID, count * token.TokenDurationInMinutes * 60);
        if (GetTimedBoostInstance(id) is { } boost)
        {
            boost.RemainingTime += seconds;
            boost.ActorBlueprintToSpawn = token.TokenActorBlueprint;
            _boostGlobal.AddBoostInstance(boost); // add it here as well, because no second passes during a pause
        }
        // Without a saved entry, left is 0. Writing the entry is also what lets ContinuousCheck
        // count the boost down.
        SecondsLeft.TryGetValue(id, out var left);
        SecondsLeft[id] = left + seconds;

        // In the same frame, so that the seconds and the count are saved together.
        _boostGlobalPersistent.SaveData(null);
        Inventory.SetItemCount(itemKey, 0, saveImmediately: true);
    }

    // Each token has its own panel, and is removed from the request for later presenters.
    protected override void OnItemObtainShowRequest(IEventContext? context, ItemObtainShowRequest request)
    {
        var items = request.ItemKeyProviderCountPackArray;
        // With two tokens and coins, the first call shows one panel and its callback shows the
        // other. The third call finds no token and finishes the operation, with the coins still in
        // the request.
        while (items.FirstOrDefault(pack => TokenOf(pack.ItemKey.Key) is not null) is { } entry)
        {
            items.Remove(entry);
            if (BoostToShow(entry.ItemKey) is not { } boost) continue;
            ShowPanel(boost, () => OnItemObtainShowRequest(context, request));
            return;
        }
        _itemObtainShowRequestEvent.FinishOperation();
    }

    BoostInstanceData? BoostToShow(ItemKeyProvider item)
    {
        var token = TokenOf(item.Key)!;
        // With two or more copies the boost was already unlocked, so no panel is shown.
        if (token.IsInfiniteToken) return Inventory.GetItemCount(item) < 2 ? GetInfiniteBoostInstance(token.BoostKey.ID) : null;
        if (GetTimedBoostInstance(token.BoostKey.ID) is not { } boost) return null;
        // The copy takes this token's duration as its maximum without changing the running boost,
        // while its text gives the total time left.
        var copy = boost.CreateInstanceCopy();
        (copy.MaxDuration, copy.ObtainedPanelDescription) = (token.TokenDurationInMinutes * 60, Describe(boost));
        return copy;
    }
}
