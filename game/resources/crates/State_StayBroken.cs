namespace Blastrix;

/// <summary>
/// Saves that an object on the map has been destroyed, until the map is reset. Place it after the state that pays for the kill: it saves
/// the payment and the destruction together.
/// </summary>
public class State_StayBroken : AttributeHandleOwnerState, IResetWithMap
{
    [Authored, Resolved] DSVarGetter<bool> _isBroken = new();
    [Authored] EventField<ResetMapRequestArgs> _onResetMap = new();
    /// <summary>Activated when the object breaks, but not when it is loaded as broken.</summary>
    [Authored] SceneObject _breakEffect;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_isBroken.Value) _attribute.Required.Current = 0;
        RegisterToEventField(_onResetMap, OnResetMap);
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        SetBroken(true);
        DefaultPlayerInventory.Data.SaveData(null);
    }

    void OnResetMap(EventArgs _, ResetMapRequestArgs request) => ResetWithMap();

    public void ResetWithMap()
    {
        _handle.Required.ResetToDefault();
        SetBroken(false);
    }

    void SetBroken(bool isBroken)
    {
        _isBroken.Value = isBroken;
        _breakEffect.SetActive(isBroken);
        Actor.SaveContextData();
    }
}
