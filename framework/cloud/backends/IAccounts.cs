namespace Norvane;

/// <summary>Signs players in. A session lasts until it is ended, also over restarts.</summary>
public interface IAccounts
{
    /// <summary>Null while nobody is signed in.</summary>
    Account? Current { get; }
    /// <summary>Raised when <see cref="Current"/> has changed, also when the backend has ended the session.</summary>
    event Action? Changed;

    /// <summary>Signs in without asking for anything, with an account that belongs to this computer. Servers refuse it.</summary>
    Task<Account> SignInWithDevice();
    Task<Account> SignIn(string name, string password);
    /// <summary>Makes an account. If the player has already made it and gives the right password, he is signed in to it.</summary>
    Task<Account> SignUp(string name, string password);
    Task SetDisplayName(string displayName);
    Task SignOut();
}

/// <param name="Created">In UTC.</param>
/// <param name="IsNew">Whether nothing has been stored under this account yet.</param>
public sealed record Account(string Id, string DisplayName, DateTime Created, bool IsNew = false);
