namespace Norvane;

/// <summary>Keeps the level paused while it runs, as long as any other state of the kind does.</summary>
public class State_PauseGameModeWhileRunning : MonoStateComponent
{
    [Authored] DSGetter<GameModeDataSet> _gameModeDataset = DSGetter<GameModeDataSet>.SingleGlobal();

    protected override void OnGetData()
    {
        base.OnGetData();
        _gameModeDataset.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _gameModeDataset.Data!.GameModePauseRequesters.Add(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _gameModeDataset.Data!.GameModePauseRequesters.Remove(this);
    }
}
