namespace Blastrix;

/// <summary>Where the player's account is: on a server or on this computer. The save stays the same when that changes.</summary>
static class AccountPlace
{
    public static BackendChoice Backends => GlobalServices.GetService<BackendChoice>();

    public static async Task ReturnToThisComputer()
    {
        if (Backends.IsLocal) return;
        await Backends.Current.Accounts.SignOut();
        await Backends.Use(Backends.Local);
    }
}
