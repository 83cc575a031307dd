namespace Blastrix;

/// <summary>A buried medallion that only the player's own blasts can free. Its user is its gate.</summary>
public class Actor_TerrainSpawnedMedallionKey : CoreActor, IAttributeModificationModifier
{
    [Authored] DSGetter<IAttributeModificationHandler> _health = new();
    [Authored] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored] SceneObject _collectParticle, _minimapItem;
    [Authored] SimplePlaySoundSettings _collectSound = new();

    public SceneObject StableSceneObject => _terrainSpawned.Required.StableSceneObject;
    public ItemKeyProvider ItemKeyProvider => _terrainSpawned.Required.ItemKey;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _health.GetDataSet(this);
        _terrainSpawned.GetDataSet(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        Show(isBuried: true);
        _health.Required.AttributeModificationModifiers.Add(this);
        _health.Required.onModificationApplied += OnModificationApplied;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _health.Required.onModificationApplied -= OnModificationApplied;
        _health.Required.AttributeModificationModifiers.Remove(this);
    }

    public void Modify(AttributeModificationArgs args)
    {
        if (args.RequesterFinalUser != BRIXPlayerHelper_Blastrix.BlastrixActor)
            args.ModifyValue(-args.Modification, (IAttributeModificationModifier)this);
    }

    void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        Show(isBuried: false);
        _collectSound.PlaySound(transform.Position.XY());
        if (args.RequesterFinalUser is not { } finder) return;
        finder.TryGetDataSet<IInventory>()?.AddItem(ItemKeyProvider, 1, saveImmediately: false);
        if (UserActor is not { } gate) return;
        gate.TryGetDataSet<IMedallionGate>()?.MedallionCollected(_terrainSpawned.Required.ID);
        if (finder == BRIXPlayerHelper_Blastrix.BlastrixActor)
            DS_MedallionGateGlobal.GlobalSingle.UsePanel(panel => panel.ShowMedallionCollected(ItemKeyProvider, gate), OnPanelCancelled);
    }

    void OnPanelCancelled(IActor? panel) => this.OrNull()?.StopIfNot();

    void Show(bool isBuried)
    {
        _collectParticle.SetActive(!isBuried);
        StableSceneObject.SetActive(isBuried);
        _minimapItem.SetActive(isBuried);
    }
}
