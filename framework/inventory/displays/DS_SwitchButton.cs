namespace Norvane;

/// <summary>The objects that are visible while a switch is on, and while it is off.</summary>
[Toolkit]
public class DS_SwitchButton : DataSet
{
    public SceneObject[] SceneObjects_ON = [];
    public SceneObject[] SceneObject_OFF = [];

    public void Set(bool active)
    {
        foreach (var part in SceneObjects_ON) part.SetActive(active);
        foreach (var part in SceneObject_OFF) part.SetActive(!active);
    }
}

/// <summary>Installs a switch and its value.</summary>
[Toolkit]
public class MNF_SwitchButton : MBDataSetManifest
{
    [Authored] DSInstaller<DS_SwitchButton> _switchButtonDataset = new();
    [Authored] DSInstaller<BoolVar> _isActiveDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _switchButtonDataset.InstallField(actor);
        _isActiveDataset.InstallField(actor);
    }
}

/// <summary>Installs the button that an actor's states use.</summary>
public class MNF_ButtonVariable : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<Button>> _buttonDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _buttonDataset.InstallField(actor);
}
