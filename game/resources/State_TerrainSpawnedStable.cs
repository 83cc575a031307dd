/*
 * Makes the intact object visible only while the terrain data says that it is not buried, and
 * hides the unstable one if it exists. OnEnter applies this once, and each burial change applies
 * it again until the state exits.
 */
namespace Blastrix;

/// <summary>Shows the object while it is not buried.</summary>
public class State_TerrainSpawnedStable : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();

    public DS_TerrainSpawned TerrainSpawned => _terrainSpawned.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        TerrainSpawned.onIsBuriedChanged += IsBuriedChanged;
        UntilExit(() => TerrainSpawned.onIsBuriedChanged -= IsBuriedChanged);
        Show();
    }

    void IsBuriedChanged(IActor? actor, bool value) => Show();

    void Show()
    {
        TerrainSpawned.StableSceneObject.SetActive(!TerrainSpawned.IsBuried);
        TerrainSpawned.UnStableSceneObject?.SetActive(false);
    }
}
