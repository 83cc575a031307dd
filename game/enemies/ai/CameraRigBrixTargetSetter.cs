namespace Blastrix;

/// <summary>Makes a camera of the rig follow the player's unit.</summary>
public class CameraRigBrixTargetSetter : Component
{
    [Authored] RigCamera _camera;

    protected override void WhenStarted() => _camera.Follow = BRIXPlayerHelper_Blastrix.MovementTransform;
}
