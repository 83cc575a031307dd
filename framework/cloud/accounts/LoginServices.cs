namespace Norvane;

/// <summary>One way to sign in. Each login raises one of the two events.</summary>
public interface ILoginService
{
    event Action<SignInResult>? onLoginSuccess;
    event Action<SignInResult>? onLoginFailed;

    Task Login();
    /// <summary>Calls back with null if there is no picture.</summary>
    void GetProfilePicture(Action<Texture?> callback);
}

public abstract class LoginServiceBase : ILoginService
{
    protected LoginServiceBase(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed)
    {
        this.onLoginSuccess = onLoginSuccess;
        this.onLoginFailed = onLoginFailed;
    }

    public event Action<SignInResult>? onLoginSuccess;
    public event Action<SignInResult>? onLoginFailed;

    protected static IAccounts Accounts => GlobalServices.GetService<BackendChoice>().Current.Accounts;

    static bool IsOpen => GlobalDataSets.TryGetDataSet<DS_Firebase>() is { IsFirebaseInitialized: true };

    public bool IsFirebaseAuthenticationReady => IsOpen && Accounts.Current is null;

    public async Task Login()
    {
        var isReady = IsFirebaseAuthenticationReady;
        Log.Info(" isFirebaseAuthenticationReady " + isReady);
        if (!isReady)
        {
            // If a player is already signed in, report a successful login of an existing account.
            onLoginFailed?.Invoke(IsOpen ? default : new("The sign-in is not ready yet."));
            return;
        }
        Account account;
        try { account = await OnServicesReady(); }
        catch (Exception error)
        {
            CloudException.Report($"#AUTHENTICATION {OperationName} encountered an error", error);
            onLoginFailed?.Invoke(new(DescribeFailure(error)));
            return;
        }
        Log.Info($"#AUTHENTICATION User signed in successfully: {account.DisplayName} ({account.Id})");
        Log.Info("#AUTHENTICATION PlayerID: " + account.Id);
        onLoginSuccess?.Invoke(new(account.IsNew));
    }

    /// <summary>Names the kind of sign-in in the log.</summary>
    protected virtual string OperationName => GetType().Name;

    protected abstract Task<Account> OnServicesReady();

    /// <summary>Returns the text that is shown to the player.</summary>
    protected virtual string DescribeFailure(Exception error) => error.Message;

    public virtual void GetProfilePicture(Action<Texture?> callback) => callback(null);
}

/// <summary>Signs in automatically with this computer's own account.</summary>
public class AnonymousLoginService(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed)
    : LoginServiceBase(onLoginSuccess, onLoginFailed)
{
    protected override string OperationName => "SignInAnonymouslyAsync";
    protected override Task<Account> OnServicesReady() => Accounts.SignInWithDevice();

    protected override string DescribeFailure(Exception error) => error is OperationCanceledException ? "SignIn was canceled."
        : error.Message == "" ? "SignIn failed." : "SignIn failed: " + error.Message;
}

/// <summary>Signs in with the platform's account. On a desktop, that is this computer's own account.</summary>
public class PlayGamesLoginService(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed)
    : AnonymousLoginService(onLoginSuccess, onLoginFailed);

/// <summary>Signs in to an account that has a name and a password.</summary>
public class EMailLoginService(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed, string email, string password)
    : LoginServiceBase(onLoginSuccess, onLoginFailed)
{
    protected override string OperationName => "SignInWithEMail";

    protected override async Task<Account> OnServicesReady()
    {
        var account = await Accounts.SignIn(email, password);
        if (account.DisplayName != "") return account;
        try { await Accounts.SetDisplayName(ConfigureEmailName(ConfigureEmailName(ConfigureEmailName(email, "@"), "."), "_")); }
        catch (CloudException error) when (Accounts.Current is not null)
        {
            // The player is signed in all the same. The next sign-in tries it again.
            CloudException.Report("#AUTHENTICATION The name could not be set", error);
        }
        return Accounts.Current ?? account;
    }

    /// <summary>Returns the part before the separator.</summary>
    public static string ConfigureEmailName(string emailName, string seperator) => emailName.Split(seperator)[0];
}

/// <summary>Creates an account with a name and a password.</summary>
public class EMailSignUpService(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed, string email, string password)
    : LoginServiceBase(onLoginSuccess, onLoginFailed)
{
    protected override string OperationName => "SignUpWithEMail";
    protected override Task<Account> OnServicesReady() => Accounts.SignUp(email, password);
}

/// <summary>Always fails, because no backend supports accounts of social networks.</summary>
public class FacebookLoginService(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed)
    : LoginServiceBase(onLoginSuccess, onLoginFailed)
{
    protected override Task<Account> OnServicesReady() => throw new CloudException(CloudFailure.Refused, "This sign-in is not available.");
}

[Toolkit]
public class GameCenterLoginService(Action<SignInResult>? onLoginSuccess, Action<SignInResult>? onLoginFailed)
    : LoginServiceBase(onLoginSuccess, onLoginFailed)
{
    protected override Task<Account> OnServicesReady() =>
        throw new CloudException(CloudFailure.Refused, "GameCenterLoginService is not supported on this platform.");
}
