namespace Norvane;

/// <summary>Links a controller to the AI that decides and the character that acts.</summary>
[Toolkit]
public class TarvosCoreCharacterControllerManifest : MBDataSetManifest
{
    [Authored] DSInstaller<Var<SceneObject>> _mindObject = new();
    [Authored] DSInstaller<Var<SceneObject>> _characterObject = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _mindObject.InstallField(actor);
        _characterObject.InstallField(actor);
    }
}

/// <summary>The locomotion blueprints of the upper and the base body, in the air and on the ground.</summary>
public class TarvosCharacterLocomotionManifest : MBDataSetManifest
{
    [Authored] DSInstaller<RefVar<SceneObject>> _upperBodyAirborne = new();
    [Authored] DSInstaller<RefVar<SceneObject>> _baseBodyAirborne = new();
    [Authored] DSInstaller<RefVar<SceneObject>> _upperBodyGrounded = new();
    [Authored] DSInstaller<RefVar<SceneObject>> _baseBodyGrounded = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _upperBodyAirborne.InstallField(actor);
        _baseBodyAirborne.InstallField(actor);
        _upperBodyGrounded.InstallField(actor);
        _baseBodyGrounded.InstallField(actor);
    }
}

/// <summary>Makes an actor a living one, with slots for its abilities.</summary>
public class TarvosLivingManifest : MBDataSetManifest
{
    [Authored] DSInstaller<LivingDataSet> _livingData = new();
    [Authored] DSInstaller<OccupiableSlotDataSet> _occupiableSlotData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _livingData.InstallField(actor);
        _livingData.BindField<ILivingDataSet>(actor);
        _occupiableSlotData.InstallField(actor);
    }
}

/// <summary>Makes an actor a moving one that can be steered.</summary>
public class TarvosMovingObjectManifest : MBDataSetManifest
{
    [Authored] DSInstaller<SizeDataSet> _sizeData = new();
    [Authored] DSInstaller<MoveInputDataSet> _moveInputData = new();
    [Authored] DSInstaller<MovementDataSet> _movementData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _sizeData.InstallField(actor);
        _movementData.InstallField(actor);
        _moveInputData.InstallField(actor);
    }
}

[Toolkit]
public class MNF_Size : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<SizeDataSet> _sizeData = new();

    public override void OnInstallManifestData(IActor? actor) => _sizeData.InstallField(actor);
}

[Toolkit]
public class MoveInputManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<MoveInputDataSet> _moveInputData = new();

    public override void OnInstallManifestData(IActor? actor) => _moveInputData.InstallField(actor);
}
