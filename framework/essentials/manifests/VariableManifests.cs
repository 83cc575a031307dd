/*
 * Installs authored variables for an actor: camera references, numbers, text, flags and keys.
 * OnInstallManifestData hands the actor to one installer after another. The single-value manifests
 * only name a type and inherit that method from TemplateSingleDataManifest, while
 * MNF_GenericKeyVar installs GenericKeyVar, which adds its own binding step.
 */
namespace Norvane;

/// <summary>The camera and its transforms, look-at target and follow target.</summary>
public class TarvosCameraManifest : MBDataSetManifest
{
    [Authored] DSInstaller<RefVar<Camera>> _camera = new();
    /// <summary>
    /// This installer and the next two have the same type, so the type alone cannot tell the three
    /// transforms apart.
    /// </summary>
    [Authored] DSInstaller<RefVar<Transform>> _cameraTransform = new();
    [Authored] DSInstaller<RefVar<Transform>> _cameraLookAtTarget = new();
    [Authored] DSInstaller<RefVar<Transform>> _cameraFollowTarget = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _camera.InstallField(actor);
        _cameraTransform.InstallField(actor);
        _cameraLookAtTarget.InstallField(actor);
        _cameraFollowTarget.InstallField(actor);
    }
}

/// <summary>One of the rig's cameras.</summary>
[Toolkit]
public class MNF_CameraRigVirtualCamVar : TemplateSingleDataManifest<RefVar<RigCamera>>;

public class FloatVarManifest : TemplateSingleDataManifest<FloatVar>;

public class StringVarManifest : TemplateSingleDataManifest<StringVar>;

public class BoolVarManifest : MBDataSetManifest
{
    [Authored] List<DSInstaller<BoolVar>> _variables = [];

    public override void OnInstallManifestData(IActor? actor)
    {
        foreach (var variable in _variables) variable.InstallField(actor);
    }
}

public class IntVarManifest : MBDataSetManifest
{
    [Authored] List<DSInstaller<IntVar>> _variables = [];

    public override void OnInstallManifestData(IActor? actor)
    {
        foreach (var variable in _variables) variable.InstallField(actor);
    }
}

/// <summary>A variable that holds a key.</summary>
[Toolkit]
public class GenericKeyVar : RefVar<GenericKey>
{
    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // The variable is also bound as RefVar<GenericKey>, as its installer names only the
        // derived type. Keep the base call, which does the inherited part of the binding.
        BindField<RefVar<GenericKey>>(context);
    }
}

[Toolkit]
public class MNF_GenericKeyVar : MBDataSetManifest
{
    [Authored] DSInstaller<GenericKeyVar> _genericKeyVar = new();

    public override void OnInstallManifestData(IActor? actor) => _genericKeyVar.InstallField(actor);
}
