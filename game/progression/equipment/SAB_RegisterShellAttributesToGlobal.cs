namespace Blastrix;

/// <summary>Keeps the bonuses of the selected skin registered with the global attribute service.</summary>
public class SAB_RegisterShellAttributesToGlobal : AmbrelApplicationBehaviour
{
    [Authored] DSVarGetter<string> _selectedShellSkin = DSVarGetter<string>.SingleGlobal();
    IGlobalAttributeProvideService? _globalAttributeProvider;
    readonly Dictionary<string, AttributeModificationTarget[]> _registered = [];

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _selectedShellSkin.Get(null);
        _globalAttributeProvider = GlobalServices.GetService<IGlobalAttributeProvideService>();
        RegisterShell(_selectedShellSkin.Value);
        _selectedShellSkin.onValueChanged += OnSelectionChanged;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        if (_globalAttributeProvider is null) return;
        _selectedShellSkin.onValueChanged -= OnSelectionChanged;
        UnRegisterShell(_selectedShellSkin.Value);
    }

    public void RegisterShell(string? key)
    {
        if (string.IsNullOrEmpty(key) || !HInventoryExtensions.TryGetItemKeyProviderFromItemKey(key, out var item)) return;
        if (!item.TryGetDataSet<DS_BlastrixSkinItem>(out var skin)) return;
        _registered[key] = skin.ExtraAttributes;
        foreach (var bonus in skin.ExtraAttributes) _globalAttributeProvider!.RegisterModificationTarget(bonus);
    }

    public void UnRegisterShell(string? key)
    {
        if (key is null || !_registered.Remove(key, out var bonuses)) return;
        foreach (var bonus in bonuses) _globalAttributeProvider!.UnRegisterModificationTarget(bonus);
    }

    void OnSelectionChanged(IDataSetContext? context, string oldKey, string newKey)
    {
        UnRegisterShell(oldKey);
        RegisterShell(newKey);
    }
}
