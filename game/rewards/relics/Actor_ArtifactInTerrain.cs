namespace Blastrix;

/// <summary>An artifact in the rock. It is collected permanently by the first explosion that reaches it.</summary>
public class Actor_ArtifactInTerrain : Actor
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _collectEvent = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionReceived = new();
    [Authored] ItemKeyProvider _artifactItemKey;
    [Authored] ACM_PlayerCloseStateAndSceneObjectActivator _activator;
    [Authored] SceneObject _artifactCollectParticle;
    [Authored] ACM_MiniMapDiscoveredContent _miniMapDiscoverable;

    public ItemKeyProvider ArtifactItemKey => _artifactItemKey;

    protected override void OnBegin()
    {
        base.OnBegin();
        if (GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>().IsItemDiscovered(_artifactItemKey))
        {
            StopIfNot();
            return;
        }
        _miniMapDiscoverable.MiniMapContentName = _artifactItemKey.MinimizedKey;
        _miniMapDiscoverable.IsActive = true;
        _explosionReceived.Register(this, OnExplosionReceived);
        _activator.StartChecking();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _explosionReceived.Unregister(this, OnExplosionReceived);
        _miniMapDiscoverable.IsActive = false;
    }

    void OnExplosionReceived(EventArgs args, ExplosionSignalArgs explosion)
    {
        _explosionReceived.Unregister(this, OnExplosionReceived);
        _activator.StopChecking(deactivateContainer: true, setPlayerCloseFalse: true);
        GOPool!.Retrieve(_artifactCollectParticle, transform.Position, Quaternion.Identity);
        _collectEvent.Raise(this, new(_artifactItemKey, 1, this, explosion.RequestingActor?.FinalUser));
        StopIfNot();
    }
}
