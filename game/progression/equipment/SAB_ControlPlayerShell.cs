namespace Blastrix;

/// <summary>Unlocks the two default skins, and makes sure that the selected skin exists and is unlocked.</summary>
public class SAB_ControlPlayerShell : AmbrelApplicationBehaviour
{
    [Authored] DSVarGetter<string> _selectedSkin = DSVarGetter<string>.SingleGlobal();
    DS_PlayerShellSkinLogic _shellSkinLogic = null!;
    DS_TutorialPersistent? _tutorialPersistent;

    public IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();
    public ItemKeyProvider? InitialShell => _shellSkinLogic.InitialPlayerSkin;
    public ItemKeyProvider? DefaultShell => _shellSkinLogic.DefaultPlayerSkin;
    public bool FirstBlastrixCollected => _tutorialPersistent!.FirstBlastrixCollected;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        _selectedSkin.Get(null);
        _shellSkinLogic = DS_PlayerShellSkinLogic.GlobalSingle;
        _tutorialPersistent = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        SetActiveBlastrix();
        if (!FirstBlastrixCollected) _tutorialPersistent.onInitialStageChanged += OnTutorialStageChanged;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _tutorialPersistent?.onInitialStageChanged -= OnTutorialStageChanged;
    }

    public void SetActiveBlastrix()
    {
        var selected = HInventoryExtensions.TryGetItemKeyProviderFromItemKey(_selectedSkin.Value ?? "", out var skin) ? skin : null;
        if (selected is not null && LockOf(selected) is { IsUnlocked: false })
        {
            Inventory.SetItemCount(selected, 0, saveImmediately: false);
            selected = null;
        }

        Unlock(InitialShell);
        if (FirstBlastrixCollected) Unlock(DefaultShell);
        if (selected is null || selected == InitialShell || selected == DefaultShell)
            _selectedSkin.Value = (FirstBlastrixCollected ? DefaultShell : InitialShell)?.Key ?? "";
    }

    void OnTutorialStageChanged(InitialTutorialStage oldStage, InitialTutorialStage stage)
    {
        if (!FirstBlastrixCollected) return;
        _tutorialPersistent!.onInitialStageChanged -= OnTutorialStageChanged;
        SetActiveBlastrix();
    }

    static void Unlock(ItemKeyProvider? skin)
    {
        if (skin is not null && LockOf(skin) is { IsUnlocked: false } locked) locked.Lock!.Unlock();
    }

    static DS_LockedItem? LockOf(ItemKeyProvider skin) => skin.TryGetDataSet<DS_LockedItem>(out var locked) ? locked : null;
}
