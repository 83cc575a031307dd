namespace Blastrix;

/// <summary>Shows a unique find when it is detected. Before that it appears in the depth strip, afterwards on the minimap.</summary>
public class State_UniqueTerrainSpawnedRadarDetection : MonoStateComponent
{
    const float PopSeconds = 0.25f, PopDelay = 0.15f;

    [Authored] DSGetter<IUniqueTerrainSpawned> _uniqueTerrainSpawned = new();
    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] SceneObject _detectedSceneObject;
    [Authored] bool _registerToMinimap = true;
    [Authored] SceneObject? _minimapPanelBlueprint, _inGameRadarBlueprint;

    DS_RadarDetectable Detectable => _radarDetectable.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Detectable.IsDetected) _detectedSceneObject.transform.LocalScale = Vector3.One;
        _detectedSceneObject.SetActive(Detectable.IsDetected);
        Detectable.onIsDetectedChanged += IsDetectedChanged;
        UntilExit(() => Detectable.onIsDetectedChanged -= IsDetectedChanged);
        if (!_registerToMinimap) return;

        var (minimap, id) = (DS_MiniMapGlobal.GlobalSingle, _uniqueTerrainSpawned.GetDataSet(Actor)!.UniqueID!);
        var content = minimap.AddMiniMapContent<MiniMapContent_RadarDetectablePointer>(
            id, _minimapPanelBlueprint, new(Actor.MovementTransform.Position.XY(), 1), MiniMapContentTag.None, _inGameRadarBlueprint);
        content.RadarDetectableData = Detectable;
        UntilExit(() => minimap.RemoveMiniMapContent<MiniMapContent_RadarDetectablePointer>(id));
    }

    void IsDetectedChanged(IActor? actor, bool old, bool isDetected)
    {
        _detectedSceneObject.SetActive(isDetected);
        if (!isDetected) return;
        _detectedSceneObject.transform.LocalScale = Vector3.Zero;
        _detectedSceneObject.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack).Delayed(PopDelay);
        Detectable.PlayParticle(GOPool!);
    }
}
