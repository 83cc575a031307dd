namespace Blastrix;

/// <summary>
/// Goes to <see cref="ScriptedPlayer.Destination"/> through the map panel, and closes that panel when it opens by itself. If the map is for
/// sale, it is bought with pocket money first.
/// </summary>
sealed class TravelToMap : Skill
{
    const float LongestJourney = 15;

    bool IsElsewhere => Player.Destination is { } map && map != DS_MapLoad.GlobalSingle.ActiveMap;
    bool WantsToLeave => IsElsewhere && Player.Destination!.GetDataSet<DS_LockedItem>().IsUnlocked;
    bool WantsToBuy => IsElsewhere && !WantsToLeave && DS_MapLogic.GlobalSingle.DLCMaps.OwnItems().Contains(Player.Destination!);
    bool IsPanelOpen => Hands.CanPush("MapPanel/Close");

    public override bool IsDue => IsPanelOpen || (IsInMenu && (WantsToLeave || WantsToBuy));

    public override async Task Act()
    {
        if (!IsPanelOpen) await OpenPanel();
        else if (Hands.CanPush("MapPanel/Claim")) await Hands.Push("MapPanel/Claim");
        else if (!WantsToLeave && !WantsToBuy) await Hands.Push("MapPanel/Close");
        else await Choose(Player.Destination!);
        await Hands.Wait(0.5f);
    }

    // Before the player has a second world, the tab is locked, and a world that is for sale is found at the base or in the store.
    async Task OpenPanel()
    {
        if (!OnScreen.FindShowing("MapTab/Locked").Any()) await Hands.MustPush("MapTab");
        else if (Hands.CanPush("ForestOfferButton")) await Hands.MustPush("ForestOfferButton");
        else
        {
            await Hands.MustPush("StoreTab");
            await Hands.MustPush("StorePanel/More");
            await Hands.MustPush("ForestShelf/Forest");
        }
    }

    async Task Choose(ItemKeyProvider map)
    {
        var card = map.name + "Card";
        if (WantsToBuy && Hands.CanPush($"{card}/Buy"))
        {
            await Hands.MustPush($"{card}/Buy");
            await Hands.MustPush("PurchaseDialog/Confirm");
        }
        else if (!Hands.CanPush($"{card}/Travel")) await Hands.MustPush(Hands.CanPush($"{card}/Toggle") ? $"{card}/Toggle" : "Other");
        else if (await Hands.Push($"{card}/Travel")) await Hands.WaitUntil(() => !WantsToLeave && PlayerStatus.IsAtBase, LongestJourney);
    }
}
