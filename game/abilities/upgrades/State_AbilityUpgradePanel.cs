/*
 * Begins the ability displays when the page's state is entered and stops them when it is left.
 * OnEnter takes the actors from the panel's data set, which the manifest installs, and decides for
 * each whether its ability may be seen.
 */
namespace Blastrix;

/// <summary>Runs the displays of the visible abilities, and clears the flag for a new ability.</summary>
public class State_AbilityUpgradePanel : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_AbilityUpgradePanel> _abilityUpgradePanel = new();

    public DS_AbilityUpgradePanel AbilityUpgradePanel => _abilityUpgradePanel.Required;

    protected override void OnEnter()
    {
        foreach (var display in AbilityUpgradePanel.AbilityUpgradeActors)
        {
            // The user is set before the display is initialized and begun, so code that runs in
            // either step can already read it.
            display.UserActor = Actor;
            display.InitializeIfNot();
            var ability = display.GetVariable<ItemKeyProvider>().Value;
            // An ability is hidden only if it is both locked and marked as visible only when
            // unlocked. Other locked abilities still get a running display.
            var isShown = ability.GetDataSet<DS_LockedItem>().IsUnlocked || !ability.GetDataSet<DS_AbilityItem>().VisibleOnlyIfUnlocked;
            display.sceneObject.SetActive(isShown);
            if (isShown) display.BeginIfNot();
        }
        GlobalDataSets.GetDataSet<DS_PlayerAbilityLogicPersistent>().HasNewUnlockedAbilityNotification = false;
    }

    protected override void OnExit()
    {
        foreach (var display in AbilityUpgradePanel.AbilityUpgradeActors) display.StopIfNot();
    }
}

public class DS_AbilityUpgradePanel : DataSet
{
    public Actor[] AbilityUpgradeActors = [];
}

public class MNF_AbilityUpgradePanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_AbilityUpgradePanel> _storeUI = new();

    public override void OnInstallManifestData(IActor? actor) => _storeUI.InstallField(actor);
}
