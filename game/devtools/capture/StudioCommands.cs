namespace Blastrix.VideoAd;

static class StudioCommands
{
    static readonly string[] _panels = ["RunInventory", "MiniMapPanel", "StagedLevelUpPanel"];

    /// <summary>Opens the capture studio with that sequence, even if it is open already. Its steps then wait for their cues.</summary>
    [PlayCommand("film")]
    static IEnumerator Film(StudioSequence sequence, bool hand = false)
    {
        (VideoAdControlState.Chosen, VideoAdControlState.HasHand) = (sequence, hand);
        // Otherwise, the way out would begin with the sale of the haul.
        GlobalDataSets.GetDataSet<IInventory>("CollectedItems").RemoveAll(saveImmediately: false);
        var studio = Assets.Find<ItemKeyProvider>("StudioMap")!;
        if (Objects.FindFirst<VideoAdControlState>() is { } open)
        {
            // An open panel would hold up the change.
            foreach (var panel in _panels) ToggleableRequestProvider.CloseToggleable(panel, immediate: true);
            AsyncEventOperationRegistry<MapRequestArgs>.TryStartSequenced("ChangeMap", null, new(studio));
            while (open.IsAlive()) yield return null;
        }
        for (var steps = MapPlayCommands.BeginRunOn(studio); steps.MoveNext();) yield return null;
    }
}
