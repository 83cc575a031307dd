namespace Blastrix;

/// <summary>Runs the state of the current stage of the first tutorials. Each state sets the next stage itself.</summary>
public class SM_InitialTutorialStage : BranchMonoStateComponent
{
    [Authored] StateField _moveAndDig = new();
    [Authored] StateField _outOfBomb = new();
    [Authored] StateField _rebase = new();
    [Authored] StateField _sellAll = new();
    [Authored] StateField _upgrade = new();
    [Authored] StateField _release = new();
    [Authored] StateField _completed = new();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();

    protected override IActorState InitialState => GetState();

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in new[] { _moveAndDig, _outOfBomb, _rebase, _sellAll, _upgrade, _release, _completed })
            state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var progress = _tutorialPersistent.Required;
        progress.onInitialStageChanged += OnStageChanged;
        UntilExit(() => progress.onInitialStageChanged -= OnStageChanged);
    }

    public IActorState GetState() => (_tutorialPersistent.Required.InitialStage switch
    {
        InitialTutorialStage.MoveAndDig => _moveAndDig,
        InitialTutorialStage.OutOfBomb => _outOfBomb,
        InitialTutorialStage.Rebase => _rebase,
        InitialTutorialStage.SellAll => _sellAll,
        InitialTutorialStage.Upgrade => _upgrade,
        InitialTutorialStage.Release => _release,
        InitialTutorialStage.Completed => _completed,
        var stage => throw new ArgumentOutOfRangeException(nameof(DS_TutorialPersistent.InitialStage), stage,
            "The save has an unknown tutorial stage."),
    }).State;

    void OnStageChanged(InitialTutorialStage old, InitialTutorialStage stage) => SwitchStateIfNotEntered(GetState());
}
