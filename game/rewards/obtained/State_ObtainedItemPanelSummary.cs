namespace Blastrix;

/// <summary>Shows all rewards next to each other after they have been shown one by one.</summary>
public class State_ObtainedItemPanelSummary : ObtainedItemDisplaysState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Panel.ObtainedItemsSingularShowFinished += OnObtainedItemsSingularShowFinished;
        UntilExit(() => Panel.ObtainedItemsSingularShowFinished -= OnObtainedItemsSingularShowFinished);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Panel.ObtainedItemSummaryInstances.Clear();
        Panel.ObtainedItemTogetherPanel.SetActive(false);
    }

    protected override void Request(IObtainedItem item) =>
        item.RequestObtainedSummaryPanelDisplayBlueprint(PanelRequestID, this, OnBlueprintPrepared);

    protected override void Release(IObtainedItem item) => item.ReleaseObtainedSummaryPanelDisplayBlueprint(this, OnBlueprintPrepared);

    protected virtual void OnObtainedItemOnFinalPanelSpawned(ItemKeyProviderCountPack pack, IActor instance) =>
        Fill(instance, pack, Panel.ObtainedItemTogetherSpawn);

    void OnObtainedItemsSingularShowFinished()
    {
        if (Panel.TotalGivenItems.Count < Panel.MinimumItemsToShowSummary) Panel.ObtainedItemsTogetherSpawnSkipped?.Invoke();
        else StartRoutine(MainRoutine([.. Panel.TotalGivenItems]));
    }

    IEnumerator MainRoutine(ItemKeyProviderCountPack[] packs)
    {
        Panel.ObtainedItemTogetherPanel.SetActive(true);
        if (Panel.ObtainedItemTogetherSpawnDelay > 0) yield return Wait.Seconds(Panel.ObtainedItemTogetherSpawnDelay);
        yield return PrepareAllBlueprints(packs);
        foreach (var pack in packs)
            if (StartDisplay(pack, "ObtainedSummary", OnObtainedItemOnFinalPanelSpawned) is { } display)
                Panel.ObtainedItemSummaryInstances.Add(display);
    }
}
