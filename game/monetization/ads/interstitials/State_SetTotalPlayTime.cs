namespace Blastrix;

/// <summary>Adds up the time spent in runs, and saves it about once per minute.</summary>
public class State_SetTotalPlayTime : MonoStateComponent
{
    const float SaveInterval = 60;

    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<float> _totalReleaseTime = new();
    float _saveTimer;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (_baseGameState.Required.PlayerReleased) _totalReleaseTime.Value += Clock.Delta;
        _saveTimer += Clock.Delta;
        if (_saveTimer <= SaveInterval) return;
        _saveTimer = 0;
        _totalReleaseTime.Required.SaveData(null);
    }
}
