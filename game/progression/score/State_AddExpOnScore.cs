namespace Blastrix;

/// <summary>Gives one point of experience for each point of score.</summary>
public class State_AddExpOnScore : MonoStateComponent
{
    [Authored] EventField<int> _scoreBufferingEnded = new();
    [Authored] EventField<RadialScoreEndArgs> _radialScoreBufferingEnded = new();
    IPlayerExpService _expService = null!;

    protected override void OnGetData() => _expService = GlobalServices.GetService<IPlayerExpService>();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_scoreBufferingEnded, (_, score) => _expService.AddExp(score));
        RegisterToEventField(_radialScoreBufferingEnded, (_, burst) => _expService.AddExp(burst.TotalScore));
    }
}
