/*
 * Gathers a rig's parts into data sets and installs those on an actor. Configuration needs an
 * actor: it configures each data set, where the component lists search the actor and its children,
 * and then overwrites the gravity and kinematic settings of the bodies found. Installation also
 * binds the three component lists under their general list type.
 */
namespace Norvane;

/// <summary>Installs a character's bones, animation components, bodies, colliders and renderers.</summary>
public class TarvosCoreCharacterRigManifest : MBDataSetManifest
{
    /// <summary>Applied to every body of the rig when the content is loaded.</summary>
    [Authored] bool _useGravity = true;
    [Authored] bool _isKinematic;
    [Authored] DSInstaller<TarvosAnimatedCharacterDataSet> _animatedCharacterData = new();
    [Authored] DSInstaller<ComponentListDataSet<Body3D>> _rigidbodiesData = new();
    [Authored] DSInstaller<ComponentListDataSet<Collider3D>> _collidersData = new();
    [Authored] DSInstaller<ComponentListDataSet<Renderer>> _renderersData = new();
    [Authored] DSInstaller<TransformRegistryDataSet> _transformRegistryData = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is null) return;
        _animatedCharacterData.ConfigureEditorData(actor);
        _rigidbodiesData.ConfigureEditorData(actor);
        _collidersData.ConfigureEditorData(actor);
        _renderersData.ConfigureEditorData(actor);
        _transformRegistryData.ConfigureEditorData(actor);
        // Must follow the configuration of the bodies' data set, which fills the list read here.
        foreach (var body in _rigidbodiesData.DataSet!.List) (body.IsKinematic, body.UseGravity) = (_isKinematic, _useGravity);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _transformRegistryData.InstallField(actor);
        _animatedCharacterData.InstallField(actor);
        InstallList(_rigidbodiesData, actor);
        InstallList(_collidersData, actor);
        InstallList(_renderersData, actor);
    }

    static void InstallList<T>(DSInstaller<ComponentListDataSet<T>> installer, IActor? actor) where T : Component
    {
        installer.InstallField(actor);
        // TarvosSlotEquipment looks up the character's renderers by the plain ListDataSet type, so
        // installing the set under its own type is not enough.
        installer.BindField<ListDataSet<T>>(actor);
    }
}

/// <summary>Every component of a type on the actor and its children, collected when the content is loaded.</summary>
public class ComponentListDataSet<T> : ListDataSet<T> where T : Component
{
    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        // Assigning a new list, not adding to the old one, keeps repeated configuration from
        // leaving duplicates. Inactive children count too, so a part that is hidden now is still
        // covered.
        _list = [.. actor.sceneObject.GetComponentsInChildren<T>(includeInactive: true)];
    }
}

[Toolkit]
public class MainCollidersDataSet : ComponentListDataSet<Collider3D>;

[Toolkit]
public class MainRigidbodiesDataSet : ComponentListDataSet<Body3D>;
