/*
 * Ties a content's tag and panel icon to a detection state: while undetected it is tagged
 * SonarDetectable and, unless VisibleInMiniMapPanelIfUnDetected is set, returns no panel icon;
 * detection removes the tag and brings the icon back.
 */
namespace Blastrix;

/// <summary>A content that stays in the depth strip until its object is detected, and then moves to the minimap panel.</summary>
public class MiniMapContent_RadarDetectablePointer : MiniMapContent
{
    DS_RadarDetectable? _radarDetectableData;

    public bool VisibleInMiniMapPanelIfUnDetected { get; set; }

    public DS_RadarDetectable? RadarDetectableData
    {
        get => _radarDetectableData;
        set
        {
            if (_radarDetectableData is not null) _radarDetectableData.onIsDetectedChanged -= IsDetectedChanged;
            _radarDetectableData = value;
            if (value is null) return;
            value.onIsDetectedChanged += IsDetectedChanged;
            // Applies the current state at once instead of waiting for the next change.
            IsDetectedChanged(value.Actor, value.IsDetected, value.IsDetected);
        }
    }

    public override SceneObject? MiniMapPanelBlueprint =>
        _radarDetectableData is { IsDetected: false } && !VisibleInMiniMapPanelIfUnDetected ? null : base.MiniMapPanelBlueprint;

    public override void Clear()
    {
        base.Clear();
        // Goes through the property so that the handler is removed; otherwise the old object could
        // still retag this content after the pool has reused it.
        RadarDetectableData = null;
        VisibleInMiniMapPanelIfUnDetected = false;
    }

    void IsDetectedChanged(IActor? actor, bool old, bool isDetected) =>
        Tag = isDetected ? MiniMapContentTag.None : MiniMapContentTag.SonarDetectable;
}
