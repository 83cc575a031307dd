/*
 * Listens to the current value of the actor's Cargo attribute, which is the room that is left, so
 * 0 means full. When the room runs out after the tutorial is completed, it sets the unlock flag
 * and lists the attribute for an upgrade notification. The listener is removed when the state
 * exits.
 */
namespace Blastrix;

/// <summary>Unlocks the Cargo upgrade the first time that the unit's cargo is full after the first tutorials.</summary>
public class State_CargoUpgradeLogic : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistentDataset = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_BlastrixUpgradeLogic> _blastrixUpgradeLogic = DSGetter<DS_BlastrixUpgradeLogic>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _cargoAttributeKey = new();
    [Authored] DSGetter<IBlastrixAttributeProvider> _blastrixAttributeProvider = new();
    INumericAttribute _cargoAttribute = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        var cargo = new UpgradeKeyGetter_BlastrixAttribute(BlastrixAttributeType.Cargo);
        _cargoAttribute = _blastrixAttributeProvider.GetDataSet(Actor)!.GetNumericAttribute(cargo)!;
        _cargoAttribute.onCurrentChanged += OnRoomChanged;
        UntilExit(() => _cargoAttribute.onCurrentChanged -= OnRoomChanged);
    }

    void OnRoomChanged(IActor? unit, float oldRoom, float room)
    {
        var tutorial = _tutorialPersistentDataset.Required;
        // Only a fall from above 0 counts: 3 to 0 passes, while 0 to 0 and 0 to 5 return here.
        if (room > 0 || oldRoom <= 0 || tutorial.InitialStage != InitialTutorialStage.Completed) return;
        tutorial.CargoUpgradeUnlocked = true;
        _blastrixUpgradeLogic.Required.UpgradeNotificationAttributeList.Add(_cargoAttributeKey.Value);
    }
}
