namespace Blastrix.VideoAd;

/// <summary>Gives the player's unit a sonar when it is first requested, and uses it.</summary>
public class State_SonarOnRequest : MonoStateComponent
{
    [Authored] EventField _request = new();
    [Authored] ItemKeyProvider _sonar;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_request, _ => Use(BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IAbilityUserService>()));
    }

    void Use(IAbilityUserService abilities)
    {
        if (!abilities.TryGetAbility(_sonar, out IBlastrixAbility? _)) abilities.AddAbility(_sonar);
        abilities.TryUseAbility(_sonar, null);
    }
}
