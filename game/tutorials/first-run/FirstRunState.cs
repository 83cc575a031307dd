namespace Blastrix;

/// <summary>Base class for steps of the first tutorials. Routines and the entry in the tutorial registry end on exit.</summary>
public abstract class FirstRunState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistentDataset = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    string? _registeredName;

    protected DS_TutorialPersistent Progress => _tutorialPersistentDataset.Required;
    protected InitialTutorialStage Stage => Progress.InitialStage;
    protected static Wait UntilInRun => Wait.Until(() => BrixGameStateProvider.IsPlayerReleased);
    protected static Wait UntilOutOfBombs => Wait.While(() => DefaultPlayerInventory.GetItemCount(DefaultBomb) > 0);
    protected static ItemKeyProvider DefaultBomb => BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb!;

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Unregister();
    }

    protected void Register(string tutorialName, TutorialRunStage runStage = TutorialRunStage.InGame, bool focusOnScreen = false)
    {
        _registeredName = tutorialName;
        DS_Tutorial.GlobalSingle.AddTutorial(tutorialName, runStage, focusOnScreen);
    }

    protected void Unregister()
    {
        if (_registeredName is not null) GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(_registeredName);
        _registeredName = null;
    }

    /// <summary>Does nothing if the stage has changed in the meantime, for example by a download from the cloud.</summary>
    protected void Advance(InitialTutorialStage from, InitialTutorialStage to)
    {
        if (Stage == from) Progress.InitialStage = to;
    }

    /// <summary>Calls the listener with each new stage until the state exits.</summary>
    protected void WatchStage(Action<InitialTutorialStage> listener)
    {
        var progress = Progress;
        progress.onInitialStageChanged += OnChanged;
        UntilExit(() => progress.onInitialStageChanged -= OnChanged);

        void OnChanged(InitialTutorialStage old, InitialTutorialStage stage) => listener(stage);
    }

    /// <summary>Gives the player what is missing for the next level of an attribute.</summary>
    protected static void TopUpFor(ItemKeyProvider attribute, ItemKeyProvider currency)
    {
        var cost = NextCost(attribute);
        if (DefaultPlayerInventory.GetItemCount(currency) < cost)
            DefaultPlayerInventory.SetItemCount(currency, cost, saveImmediately: false);
    }

    internal static int NextCost(ItemKeyProvider attribute) =>
        attribute.GetDataSet<UpgradeAbleItemDataset>()
            .GetUpgradeCostPacksOfGivenAlternative(0)[0].UpgradeCost(DefaultPlayerInventory.GetItemCount(attribute), 1);

    protected void Begin(Actor actor)
    {
        actor.sceneObject.SetActive(true);
        actor.InitializeIfNot();
        actor.UserActor = Actor;
        actor.BeginIfNot();
    }

    protected static void Stop(Actor actor)
    {
        if (!actor.IsAlive()) return;
        actor.StopIfNot();
        actor.sceneObject.SetActive(false);
    }

    protected static void Hide(SceneObject part) => part.OrNull()?.SetActive(false);
}
