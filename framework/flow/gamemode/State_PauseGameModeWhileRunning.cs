namespace Norvane;

/// <summary>Pauses the level while it runs. The level stays paused as long as any state of this kind runs.</summary>
[Toolkit]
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
