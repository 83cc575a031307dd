namespace Blastrix;

/// <summary>Saves that an object on the map has been destroyed, together with the payment for it, until the map is reset.</summary>
[ListedAfter(typeof(State_DamagableGiveItemOnDie))]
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
