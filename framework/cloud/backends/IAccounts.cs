namespace Norvane;

/// <summary>Signs players in. A session is kept across restarts until it is ended.</summary>
public interface IAccounts
{
    /// <summary>Null if no player is signed in.</summary>
    Account? Current { get; }
    /// <summary>Raised when <see cref="Current"/> has changed, even if the backend has ended the session.</summary>
    event Action? Changed;

    /// <summary>Signs in automatically with this computer's own account. Servers do not support this.</summary>
    Task<Account> SignInWithDevice();
    Task<Account> SignIn(string name, string password);
    /// <summary>Creates an account. If it already exists and the password is right, signs in to it.</summary>
    Task<Account> SignUp(string name, string password);
    Task SetDisplayName(string displayName);
    Task SignOut();
}

/// <param name="Created">In UTC.</param>
/// <param name="IsNew">True if nothing has been stored in this account yet.</param>
public sealed record Account(string Id, string DisplayName, DateTime Created, bool IsNew = false);
