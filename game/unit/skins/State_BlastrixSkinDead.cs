/*
 * Turns the unit into a rolling wreck for as long as the state lasts. Entry changes the unit's own
 * collider radius and drag, which do not belong to the skin, and launches the fragments of the
 * loose parts. Exit gives the radius and drag back and puts the fragments into the poses that the
 * skin's data set recorded when it was initialized.
 */
namespace Blastrix;

/// <summary>Throws off the loose parts of a skin and lets the wreck roll until it stops. The exit restores everything.</summary>
public class State_BlastrixSkinDead : MonoStateComponent
{
    const float WreckSize = 0.75f, WreckDrag = 2;

    [Authored, Resolved] DSGetter<DS_BlastrixSkin> _parts = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved]
    DSGetter<IBlastrixColliderRadiusService> _radiusService = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] EventField<CameraChangeArgs> _switchCameraEvent = new();
    [Authored] GenericKey _deadCameraKey;
    [Authored] ParticleSystem _deadParticle;
    [Authored] float _launchForce = 10;
    float _oldDrag, _oldAngularDrag;

    Body Body => _playerPhysics.Required.Rigidbody!;
    /// <summary>
    /// Evaluated anew at each use, so LaunchOnDie must not change between entry and exit. A loose
    /// part needs a LaunchedSceneObject with a Body, as Launch uses both without a check.
    /// </summary>
    IEnumerable<DS_BlastrixSkin.BlastrixModelPart> LooseParts => _parts.Required.ShellVisualParts.Where(part => part.LaunchOnDie);

    protected override void OnEnter()
    {
        base.OnEnter();
        // The state itself is the key under which exit removes this factor again.
        _radiusService.Required.AddRadiusMultiplication(this, WreckSize);
        (_oldDrag, _oldAngularDrag) = (Body.Drag, Body.AngularDrag);
        // Has to follow the saving of the old values. In the other order the wreck's drag would be
        // saved, and exit would leave the unit with it.
        Body.Drag = Body.AngularDrag = WreckDrag;
        // In a gun fight, rivals have skins too.
        if (Actor.FinalUser == BRIXPlayerHelper_Blastrix.BlastrixActor)
            _switchCameraEvent.Raise(Actor, new() { CameraGenericKey = _deadCameraKey });
        _deadParticle.sceneObject.SetActive(true);
        _deadParticle.Play();
        foreach (var part in LooseParts) Launch(part);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _radiusService.Required.RemoveRadiusMultiplication(this);
        (Body.Drag, Body.AngularDrag) = (_oldDrag, _oldAngularDrag);
        foreach (var part in LooseParts) Restore(part);
        _deadParticle.sceneObject.SetActive(false);
    }

    void Launch(DS_BlastrixSkin.BlastrixModelPart part)
    {
        foreach (var hidden in part.DeactivatedSceneObjectsOnLaunch) hidden.SetActive(false);
        var piece = part.LaunchedSceneObject!;
        // Detached, so that the fragment no longer follows the skin.
        piece.transform.SetParent(null);
        piece.SetActive(true);
        var outward = HVectorMath.Normalize((piece.transform.Position - Actor.MovementTransform.Position).XY(), out _);
        // The fragment keeps the unit's motion and adds a push away from its centre: a body moving
        // at (3, 0) and a fragment straight above it give (3, 10) with a force of 10.
        piece.GetComponent<Body>()!.Velocity = Body.Velocity + outward * _launchForce;
    }

    static void Restore(DS_BlastrixSkin.BlastrixModelPart part)
    {
        // When the level is unloaded, the fragment may be destroyed before the skin.
        if (!part.LaunchedSceneObject.IsAlive()) return;
        part.LaunchedSceneObject.SetActive(false);
        part.LaunchedSceneObject.transform.SetParent(part.Part);
        // The poses are local to the original parents, so the fragment must be back under its part
        // before they are applied.
        foreach (var (piece, pose) in part.InitialPositions)
            (piece.transform.LocalPosition, piece.transform.LocalRotation, piece.transform.LocalScale) = pose;
        foreach (var hidden in part.DeactivatedSceneObjectsOnLaunch) hidden.SetActive(true);
    }
}
