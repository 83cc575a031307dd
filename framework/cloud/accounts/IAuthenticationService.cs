namespace Norvane;

/// <summary>How a player signs in. Google and Apple have no sign-in of their own: on their devices, the platform's one is used.</summary>
public enum LoginServiceType { None, Anonymous, Google, Apple, Facebook, MobilePlatform, Email }

/// <summary>The result of a sign-in, which was successful if there is no error message.</summary>
/// <param name="IsNewUser">True if the sign-in has created the account.</param>
public readonly record struct SignInResult(bool IsNewUser, string? ErrorMessage)
{
    public SignInResult(string errorMessage) : this(false, errorMessage) { }
    public SignInResult(bool isNewUser) : this(isNewUser, "") { }

    public bool IsSuccess => string.IsNullOrEmpty(ErrorMessage);
}

/// <summary>Signs the player in. Calls are ignored during a sign-in, or if a player is already signed in.</summary>
public interface IAuthenticationService : IBindableData
{
    /// <summary>Null if no player is signed in, like <see cref="UserName"/>.</summary>
    string? AuthenticationID { get; }
    string? UserName { get; }
    bool IsSigningIn { get; }
    bool IsSignedIn { get; }
    /// <summary>The provider of the last successful sign-in.</summary>
    LoginServiceType LoginServiceType { get; set; }
    /// <summary>In UTC.</summary>
    DateTime UserCreationDate { get; }

    /// <summary>Raised once for each sign-in, successful or not.</summary>
    event Action<SignInResult>? OnSigningInEnded;

    void SignIn(LoginServiceType loginServiceType);
    void SignUpWithEmail(string email, string password);
    void SignInWithEmail(string email, string password);
    void GetProfilePicture(Action<Texture?> callback);
    Task SetUserNameAsync(string name);
}
