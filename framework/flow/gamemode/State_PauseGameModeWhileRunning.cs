namespace Norvane;

/// <summary>Keeps the level paused while it runs, as long as any other state of the kind does.</summary>
public class State_PauseGameModeWhileRunning : MonoStateComponent
{
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeDataset = DSGetter<GameModeDataSet>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        _gameModeDataset.Required.GameModePauseRequesters.Add(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _gameModeDataset.Required.GameModePauseRequesters.Remove(this);
    }
}
