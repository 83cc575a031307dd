namespace Norvane;

/// <summary>How a player signs in. Google and Apple have no sign-in of their own; on their devices it is the platform's.</summary>
public enum LoginServiceType { None, Anonymous, Google, Apple, Facebook, MobilePlatform, Email }

/// <summary>The end of a sign-in. Without an error message it is a success.</summary>
/// <param name="IsNewUser">Whether the sign-in has made the account.</param>
public readonly record struct SignInResult(bool IsNewUser, string? ErrorMessage)
{
    public SignInResult(string errorMessage) : this(false, errorMessage) { }
    public SignInResult(bool isNewUser) : this(isNewUser, "") { }

    public bool IsSuccess => string.IsNullOrEmpty(ErrorMessage);
}

/// <summary>Signs the player in and knows who is. Calls are ignored while a sign-in runs or somebody is signed in.</summary>
public interface IAuthenticationService : IBindableData
{
    /// <summary>Null while nobody is signed in, like <see cref="UserName"/>.</summary>
    string? AuthenticationID { get; }
    string? UserName { get; }
    bool IsSigningIn { get; }
    bool IsSignedIn { get; }
    /// <summary>The provider of the last successful sign-in.</summary>
    LoginServiceType LoginServiceType { get; set; }
    /// <summary>In UTC.</summary>
    DateTime UserCreationDate { get; }

    /// <summary>Raised once for every sign-in, whether it succeeded or not.</summary>
    event Action<SignInResult>? OnSigningInEnded;

    void SignIn(LoginServiceType loginServiceType);
    void SignUpWithEmail(string email, string password);
    void SignInWithEmail(string email, string password);
    void GetProfilePicture(Action<Texture?> callback);
    Task SetUserNameAsync(string name);
}
