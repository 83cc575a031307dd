namespace Blastrix;

/// <summary>Base class for finds in the ground that open when their health reaches 0, such as chests and givers.</summary>
public abstract class BreakableFindState : AttributeHandleOwnerState
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundData = new();
    [Authored] EventField<PlaySoundArgs> _playSoundEvent = new();
    /// <summary>Raised with the object's index in its pack and its new health.</summary>
    [Authored] EventField<int, float> _boxHealthChanged = new();

    public DS_TerrainSpawned TerrainSpawned => _terrainSpawned.Required;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    /// <summary>
    /// Report this before the item is given: saving the inventory also saves the packs, so that both are written together.
    /// </summary>
    protected void ReportHealth(float health) => _boxHealthChanged.Raise(Actor, TerrainSpawned.ID, health);

    protected void PlayOpenSound()
    {
        if (_soundData.Required.Clips.GetRandom() is { } sound) _playSoundEvent.Raise(Actor, new(sound.AudioClip, sound.Volume));
    }

    protected void HideIntactLook()
    {
        // Otherwise, the radar would later show a find that has already been opened.
        if (Actor.TryGetDataSet<DS_RadarDetectable>(out var detectable)) detectable.IsDetected = true;
        TerrainSpawned.StableSceneObject.SetActive(false);
    }
}
