/*
 * Plays the landing of a jump when OnStab is called: it shakes the camera, shows the stabbed
 * visual and raises an explosion signal without damage. The signal uses this object's own
 * position, so the jumping chest must have moved it to the landing place before.
 */
namespace Blastrix;

/// <summary>Follows a jumping chest, and cracks the rock where it lands.</summary>
public class TerrainSpawnedItemBoxStabAnimation : Component
{
    [Authored] EventField<CameraRigImpulseArgs> _cameraRigImpulse = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionSignal = new();
    [Authored] SceneObject _stabbedVisual;
    [Authored] float _screenShake = 10;
    [Authored] float _decalRadius = 1;
    [Authored] int _crackTextureIndex = 70;

    public void OnStab(IActor actor)
    {
        _cameraRigImpulse.Raise(null, new() { Shake = _screenShake });
        _stabbedVisual.SetActive(true);
        _explosionSignal.Raise(actor, new(transform.Position, _decalRadius, _crackTextureIndex, Color.White, Chance.Range(0f, 360f),
            onExplosionCalculated: null, shakeScreen: 0, requestingActor: actor, giveScore: false, damage: 0, deformTerrainOnly: true));
    }
}
