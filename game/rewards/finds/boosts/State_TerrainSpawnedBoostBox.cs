namespace Blastrix;

/// <summary>Opens a boost box shortly after its health has reached 0. If it is stopped before that, it stays in the ground.</summary>
public class State_TerrainSpawnedBoostBox : BreakableFindState
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedBoostBox> _chestData = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _boostCollectedEvent = new();
    bool _isOpening;

    public DS_TerrainSpawnedBoostBox BoxData => _chestData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _isOpening = false;
        var isIntact = _attribute.Required.Current > 0;
        BoxData.Collider.enabled = isIntact;
        TerrainSpawned.StableSceneObject.SetActive(isIntact && !TerrainSpawned.IsBuried);
        TerrainSpawned.UnStableSceneObject?.SetActive(!isIntact);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (change.IsLethal) StartRoutine(Open(args.RequesterFinalUser));
        else if (!_isOpening) ReportHealth(change.NewValue); // the pack must not save it as taken before it has opened
    }

    void Remove()
    {
        BoxData.Collider.enabled = false;
        HideIntactLook();
        ReportHealth(0);
    }

    IEnumerator Open(IActor? collector)
    {
        _isOpening = true;
        BoxData.Collider.enabled = false;
        BoxData.OpenParticle?.Play();
        yield return Wait.Seconds(BoxData.BoxOpenDelay);
        PlayOpenSound();
        if (collector is not null) _boostCollectedEvent.Raise(Actor, new(TerrainSpawned.ItemKey, 1, Actor, collector));
        HideIntactLook();
        _isOpening = false;
        ReportHealth(0);
    }
}
