namespace Blastrix.VideoAd;

/// <summary>A step that changes the player's unit or another one, and completes at once.</summary>
public abstract class UnitStepVideoAd : VideoAdBaseClass
{
    [Authored] bool _switchPlayerBlastrix = true;
    [Authored] Actor? _switchToActor;

    protected override Task PlayAction(CancellationToken end)
    {
        Change(_switchPlayerBlastrix ? BRIXPlayerHelper_Blastrix.BlastrixActor! : _switchToActor!);
        return Task.CompletedTask;
    }

    protected abstract void Change(Actor unit);
}

/// <summary>Fixes an attribute at a value.</summary>
public class SetBlastrixAttributeVideoAd : UnitStepVideoAd
{
    [Authored] BlastrixAttributeType _attributeType;
    [Authored] float _setValue;

    protected override void Change(Actor unit)
    {
        var attribute = unit.GetDataSet<IBlastrixAttributeProvider>()
            .GetNumericAttribute(new UpgradeKeyGetter_BlastrixAttribute(_attributeType))!;
        (attribute.CurrentMax, attribute.CurrentMin, attribute.Current) = (_setValue, _setValue, _setValue);
    }
}

/// <summary>Hands out a bomb and selects it.</summary>
public class SwitchToBombVideoAd : UnitStepVideoAd
{
    [Authored] ItemKeyProvider _bomb;
    [Authored] int _setCount = 100;

    protected override void Change(Actor unit)
    {
        unit.GetDataSet<IInventory>().SetItemCount(_bomb, _setCount, saveImmediately: false);
        var slots = unit.GetDataSet<DS_Blastrix>();
        slots.SelectedBombKeys.Add(_bomb);
        slots.SelectedBombKey = _bomb;
    }
}

/// <summary>Puts on a skin.</summary>
public class SwitchToBlastrixSkinVideoAd : UnitStepVideoAd
{
    /// <summary>The key of a unit's variable with its skin.</summary>
    public const string SkinVariable = "SelectedSkin";

    [Authored] ItemKeyProvider _skinKey;

    protected override void Change(Actor unit) => unit.GetDataSet<IVar<ItemKeyProvider>>(SkinVariable).Value = _skinKey;
}
