namespace Norvane;

/// <summary>
/// A panel's key that also declares it as loadable, so that a feature can add a panel without editing the service's list.
/// </summary>
public class LoadablePanelKey : GenericKey, IChecked
{
    /// <summary>The key of the global panel group that the panel is cloned into.</summary>
    [Authored] GenericKey _group;
    /// <summary>Defaults to the blueprint with the key's name.</summary>
    [Authored] AssetReference<SceneObject>? _blueprint;

    AssetReference<SceneObject> Blueprint => _blueprint ?? new(name);

    public ToggleableGroupConfiguration ToConfiguration() => new()
    {
        GroupDataSet = new(DataSetInstallType.Key, DataSetAddressType.Global) { DictionaryKey = _group },
        Toggleables = [new() { ToggleableKey = this, ToggleableReference = Blueprint }],
    };

    IEnumerable<string> IChecked.Faults()
    {
        if (!_group.IsAlive()) yield return $"The panel {ID} names no group.";
        if (Assets.Find<SceneObject>(Blueprint.RuntimeKey) is not { } blueprint)
            yield return $"There is no blueprint {Blueprint.RuntimeKey} for the panel {ID}.";
        else if (blueprint.GetComponent<IIDDefiner>()?.ID != ID)
            yield return $"The blueprint {blueprint.name} needs a GOIDDefiner with the ID {ID}.";
    }
}
