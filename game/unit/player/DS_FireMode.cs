namespace Blastrix;

/// <summary>
/// The fire mode that the player has chosen with the bomb button. At first, only the fire key and the right mouse button fire, since players
/// let go of the left one for many reasons.
/// </summary>
public class DS_FireMode : DataSet<DS_FireMode>
{
    public PlayerBlastrixExplodeInputState Chosen = PlayerBlastrixExplodeInputState.ExplosionDisabled;
}

public class MNF_FireMode : TemplateSingleDataManifest<DS_FireMode>;

/// <summary>Sets the chosen fire mode on the unit of a new map, or after a restart.</summary>
public class State_RestoreFireMode : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_PlayerBlastrix> _playerBlastrix = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerBlastrix.Required.ExplodeInputState = DS_FireMode.GlobalSingle.Chosen;
    }
}
