namespace Blastrix;

/// <summary>Goes to <see cref="ScriptedPlayer.Destination"/> through the map panel, and closes that panel when it opens by itself.</summary>
sealed class TravelToMap : Skill
{
    const float LongestJourney = 15;

    bool WantsToLeave => Player.Destination is { } map && map != DS_MapLoad.GlobalSingle.ActiveMap && map.GetDataSet<DS_LockedItem>().IsUnlocked;
    bool IsPanelOpen => Hands.CanPush("MapPanel/Close");

    public override bool IsDue => IsPanelOpen || (IsInMenu && WantsToLeave);

    public override async Task Act()
    {
        if (!IsPanelOpen) await Hands.MustPush("MapTab");
        else if (Hands.CanPush("MapPanel/Claim")) await Hands.Push("MapPanel/Claim");
        else if (!WantsToLeave) await Hands.Push("MapPanel/Close");
        else await Choose(Player.Destination!);
        await Hands.Wait(0.5f);
    }

    async Task Choose(ItemKeyProvider map)
    {
        var card = map.name + "Card";
        if (!Hands.CanPush($"{card}/Travel")) await Hands.MustPush($"{card}/Toggle");
        else if (await Hands.Push($"{card}/Travel")) await Hands.WaitUntil(() => !WantsToLeave && PlayerStatus.IsAtBase, LongestJourney);
    }
}
