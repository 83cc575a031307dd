/*
 * Hides the opponent's model and the player's spawn point when the state is entered, then scales
 * both up together after a short delay. The player's record is looked up in OnGetData, so that has
 * to run before OnEnter for an avatar to be spawned.
 */
namespace Blastrix;

/// <summary>Lets the two players pop up beside the board: the opponent, and the user's own avatar.</summary>
public class State_TTT_PlayerVisuals : MonoStateComponent
{
    const float Delay = 0.5f, PopSeconds = 0.4f;

    [Authored] SceneObject _aiModel;
    [Authored] Transform _playerSpawn;
    SceneObject? _blastrixAvatarInstance;
    IPlayerDBService? _playerDBService;
    BlastrixPlayerInformation? _playerInformation;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (GlobalServices.TryGetService(out _playerDBService)) _playerInformation = _playerDBService.GetUserPlayer();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _aiModel.SetActive(false);
        _playerSpawn.sceneObject.SetActive(false);
        // The avatar of the previous visit is kept until now, so without this each entry would add
        // another one.
        Objects.Destroy(_blastrixAvatarInstance);
        if (_playerInformation is not null)
            _blastrixAvatarInstance = PlayerAvatar.SpawnModel(_playerDBService!.GetAvatarBlastrix(_playerInformation), _playerSpawn);
        // Killing the call on exit keeps Appear from showing the models after the state was left
        // within the delay.
        var appearance = Tweens.Call(Delay, Appear).InRealTime().For(this);
        UntilExit(appearance.Kill);
    }

    void Appear()
    {
        foreach (var player in (ReadOnlySpan<Transform>)[_aiModel.transform, _playerSpawn])
        {
            player.sceneObject.SetActive(true);
            player.LocalScale = Vector3.Zero;
            player.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
        }
    }
}
