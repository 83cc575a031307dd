/*
 * Swaps the unit's skin object whenever the selected skin changes. Entry and each change go
 * through SetVisual, which removes the running instance, clones the blueprint of the selected
 * item, asks the user's data set to start the clone and publishes the result in
 * ActiveSkinInstance. OnBeforeStart fills in the clone before it starts.
 */
namespace Blastrix;

/// <summary>Keeps an instance of the selected skin running on the unit.</summary>
public class State_ControlBlastrixSkinSpawn : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixSkinOwner> _shellDataset = new();
    [Authored, Resolved] DSGetter<ActorUserDataSet> _userDataset = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _selectedShell = new();

    DS_BlastrixSkinOwner Owner => _shellDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _selectedShell.onValueChanged += OnSelectedShellChanged;
        UntilExit(() => _selectedShell.onValueChanged -= OnSelectedShellChanged);
        SetVisual();
    }

    protected override void OnExit()
    {
        base.OnExit();
        RemoveSkin();
        Owner.ActiveSkinInstance = null;
    }

    void OnSelectedShellChanged(IDataSetContext? context, ItemKeyProvider oldSkin, ItemKeyProvider newSkin) => SetVisual();

    void SetVisual()
    {
        RemoveSkin();
        PrepareSkin(out var skin, OnBeforeStart);
        // The property has kept the old skin until now, so its listeners get one change from old
        // to new, with no null in between.
        Owner.ActiveSkinInstance = skin;
    }

    // Stop it now: objects are destroyed at the end of the frame, but the old bonuses must be removed before the new skin adds its own.
    void RemoveSkin()
    {
        // There is nothing to remove on the first entry, or when the instance has already been
        // destroyed elsewhere.
        if (Owner.ActiveSkinInstance is not { } skin || !skin.IsAlive()) return;
        _userDataset.Required.RequestCancelAnActor(skin, "ShellSkinCancel");
        // Ends the skin if the cancel request has left it running.
        skin.StopIfNot();
        Discard(skin.transform.sceneObject);
    }

    bool PrepareSkin(out IActor? startedActor, Action<IActor> onBeforeStart)
    {
        // The selected skin must be known to the inventory keeper, and its item must have a
        // UsableBlueprint.
        var item = _inventoryKeeper.Required[_selectedShell.Value.Key].GetDataSet<DS_BlastrixSkinItem>();
        var instance = Objects.Clone(item.UsableBlueprint!, Owner.ShellSceneObject!.transform);
        if (_userDataset.Required.RequestStartAnActor(instance, out startedActor, onBeforeStart: onBeforeStart, doNotParentToUser: true))
            return true;
        // The start was refused, so the clone must not stay behind under the unit.
        Discard(instance);
        return false;
    }

    void OnBeforeStart(IActor instance)
    {
        instance.transform.ResetLocalPosRot();
        instance.GetDataSet<IVar<ItemKeyProvider>>().Value = _selectedShell.Value;
        // A skin that is swapped in during a run has to extend its parts at once. Otherwise it
        // keeps its authored status.
        if (BrixGameStateProvider.IsPlayerReleased) instance.GetDataSet<DS_BlastrixSkin>().Status = ShellVisualPartsStatus.Dynamic;
        // Called last, so that subscribers get an instance whose pose, key and status are set.
        Owner.onBeforeNewSkinInstanceBegin?.Invoke(instance);
    }

    static void Discard(SceneObject skin)
    {
        // Hides the old skin at once. Until the end of the frame it would otherwise be visible
        // together with the new one.
        skin.SetActive(false);
        Objects.Destroy(skin);
    }
}
