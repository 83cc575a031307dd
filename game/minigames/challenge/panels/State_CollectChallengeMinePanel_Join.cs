/*
 * Raises the search event and closes the panel when the join button is clicked; the handler
 * removes itself first, so that a second click cannot start another search.
 */
namespace Blastrix;

/// <summary>Starts the search for opponents.</summary>
public class State_CollectChallengeMinePanel_Join : MonoStateComponent
{
    [Authored] EventField _startCollectChallengeSearch = new();
    [Authored] Button _joinButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        _joinButton.Clicked += OnJoinButtonClicked;
        UntilExit(() => _joinButton.Clicked -= OnJoinButtonClicked);
    }

    void OnJoinButtonClicked()
    {
        _joinButton.Clicked -= OnJoinButtonClicked;
        _startCollectChallengeSearch.Raise(Actor);
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}
