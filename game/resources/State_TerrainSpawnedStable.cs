namespace Blastrix;

/// <summary>Shows the object while it is not buried.</summary>
public class State_TerrainSpawnedStable : MonoStateComponent
{
    [Authored] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();

    public DS_TerrainSpawned TerrainSpawned => _terrainSpawned.Data!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _terrainSpawned.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        TerrainSpawned.onIsBuriedChanged += IsBuriedChanged;
        Show();
    }

    protected override void OnExit()
    {
        TerrainSpawned.onIsBuriedChanged -= IsBuriedChanged;
        base.OnExit();
    }

    void IsBuriedChanged(IActor? actor, bool value) => Show();

    void Show()
    {
        TerrainSpawned.StableSceneObject.SetActive(!TerrainSpawned.IsBuried);
        TerrainSpawned.UnStableSceneObject?.SetActive(false);
    }
}
