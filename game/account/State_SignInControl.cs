namespace Blastrix;

/// <summary>
/// Signs the player in automatically at the start, and asks for name and password when the player wants to sign in to a server.
/// </summary>
public class State_SignInControl : BranchMonoStateComponent
{
    [Authored] State_AutoSignIn _atStart;
    [Authored] State_AutoSignIn _onRequest;
    [Authored] EventField _requestSignIn = new();

    protected override IActorState? InitialState => _atStart;

    protected override void OnInitialize(ISOPool? pool) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_requestSignIn, OnSignInRequested);
        _onRequest.onStateFinish += OnRequestEnded;
        UntilExit(() => _onRequest.onStateFinish -= OnRequestEnded);
    }

    void OnSignInRequested(EventArgs args)
    {
        SwitchStateIfNotEntered(null);
        // The account of this computer needs no password.
        SwitchStateIfNotEntered(CloudConnection.IsOnThisComputer ? _atStart : _onRequest);
    }

    // If the player has cancelled the sign-in to a server, stay with this computer's account.
    void OnRequestEnded(IActorState state)
    {
        var isSignedIn = GlobalServices.GetService<IAuthenticationService>().IsSignedIn;
        if (!isSignedIn && ServerBackend.FindJoined(Folders.Persistent) is null) ReturnToThisComputer().Forget(this);
    }

    async Task ReturnToThisComputer()
    {
        var entry = Entry;
        await AccountPlace.ReturnToThisComputer();
        if (Entry == entry) SwitchStateIfNotEntered(_atStart);
    }
}
