namespace Blastrix;

/// <summary>Makes the ads ready. They could be chosen to suit the player, so he has a say in it at any time.</summary>
public class InitializeMAXProcess : InitializeProcess
{
    [Authored] DSGetter<DS_UserConsent> _userConsent = DSGetter<DS_UserConsent>.SingleGlobal();

    protected override void OnProcess()
    {
        var consent = _userConsent.GetDataSet(null)!;
        consent.UserConsentRequired = true;
        Log.Info("NORVANE-MAX : CONSENT APPLIES " + consent.UserConsentRequired);
        TryNotifyFinished();
    }
}
