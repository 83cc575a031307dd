using Backend;

namespace Norvane;

/// <summary>Base class for accounts of a backend that stores the session in a file.</summary>
abstract class SessionAccounts(SessionFile file) : IAccounts
{
    public Account? Current => Session.Account;
    public event Action? Changed;

    protected Session Session { get; set; } = new();
    public string PlayerId => Current?.Id ?? throw new CloudException(CloudFailure.NotSignedIn, "You are not signed in.");
    public string? Token => Session.Token;

    public virtual async Task Open() => Session = await Task.Run(file.Read) ?? Session;

    public abstract Task<Account> SignInWithDevice();
    public async Task<Account> SignIn(string name, string password) => await Begin(await BeginSession(name, password));

    public async Task<Account> SignUp(string name, string password)
    {
        try { return await Begin(await CreateAccount(name, password)); }
        catch (CloudException taken) when (taken.Failure == CloudFailure.Conflict)
        {
            // The account may have been created by this player, if the response was lost.
            try { return await SignIn(name, password); }
            catch (CloudException) { throw taken; }
        }
    }

    public async Task SetDisplayName(string displayName)
    {
        await ChangeDisplayName(displayName);
        if (Current is { } account) await Keep(Session with { Account = account with { DisplayName = displayName } });
    }

    public async Task SignOut()
    {
        var ending = Token is { } token ? EndSession(token) : Task.CompletedTask;
        await Forget();
        try { await ending; }
        catch (CloudException error) { Log.Warning("The server did not end the session, which will expire by itself: " + error.Message); }
    }

    /// <summary>Clears a session that has ended.</summary>
    public Task End() => Keep(Session with { Token = null, Account = null });
    protected virtual Task Forget() => End();

    protected async Task<Account> Begin(SignIn answer)
    {
        var (player, token, isNew) = answer;
        var account = new Account(player.Id, player.DisplayName, player.Created);
        await Keep(Session with { Token = token, Account = account });
        return account with { IsNew = isNew };
    }

    protected async Task Keep(Session session)
    {
        var isOther = session.Account != Session.Account;
        Session = session;
        await Task.Run(() => file.Write(() => Session));
        if (isOther) Changed.InvokeSafe();
    }

    protected abstract Task<SignIn> BeginSession(string name, string password);
    protected abstract Task<SignIn> CreateAccount(string name, string password);
    protected abstract Task ChangeDisplayName(string displayName);
    /// <summary>Called before the token is deleted.</summary>
    protected abstract Task EndSession(string token);
}
