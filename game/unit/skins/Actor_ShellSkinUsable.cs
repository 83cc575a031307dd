namespace Blastrix;

/// <summary>The root of a skin instance. The unit has the skin's bonuses while it runs.</summary>
public class Actor_ShellSkinUsable : CoreActor
{
    [Authored] ItemKeyProvider? _itemKey;
    DS_BlastrixSkinItem _shellSkinItem = null!;
    RefVar<ItemKeyProvider> _itemKeyVariable = null!;
    IBlastrixAttributeProvider _attributeProvider = null!;

    public ItemKeyProvider SelfItemKeyProvider => _itemKeyVariable.Value;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // A manifest may already have installed it, for the states that read it.
        if (!TryGetDataSet(out _itemKeyVariable!)) SetDataSet(_itemKeyVariable = new());
        _itemKeyVariable.Value = _itemKey!;
    }

    protected override void OnBegin()
    {
        _shellSkinItem = SelfItemKeyProvider.GetDataSet<DS_BlastrixSkinItem>();
        _attributeProvider = FinalUser.GetDataSet<IBlastrixAttributeProvider>();
        // Before the states, because a new bonus removes the effects on the unit, and the states may add one.
        foreach (var bonus in _shellSkinItem.ExtraAttributes) _attributeProvider.AddPersistentModifier(bonus);
        base.OnBegin();
    }

    protected override void OnStop()
    {
        base.OnStop();
        foreach (var bonus in _shellSkinItem.ExtraAttributes)
            try { _attributeProvider.RemovePersistentModifier(bonus); }
            catch (Exception error) { Log.Exception(error); }
    }
}
