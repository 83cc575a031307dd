/*
 * Creates the consent dialog in a background routine while the start-up step itself finishes at
 * once. The routine uses the blueprint at hand or loads one, prepares the actor, keeps the dialog
 * across scenes and requests it only if no answer is stored. The tracking step below only logs and
 * finishes.
 */
namespace Blastrix;

/// <summary>Creates the dialog about the player's data, and opens it if there is no answer yet.</summary>
public class UserConsentInitializeProcess : InitializeProcess
{
    [Authored] DSGetter<DS_UserConsent> _userConsent = DSGetter<DS_UserConsent>.SingleGlobal();
    [Authored] DSGetter<DS_UserConsent_Persistent> _userConsentPersistent = DSGetter<DS_UserConsent_Persistent>.SingleGlobal();
    [Authored] EventField _showConsentFlow = new();
    [Authored] ToggledStringDictionary? _privacyLinks;
    DS_UserConsent _consent = null!;

    protected override void OnProcess()
    {
        _consent = _userConsent.GetDataSet(null)!;
        var answers = _userConsentPersistent.GetDataSet(null)!;
        StaticUpdater.StartStaticRoutine(SpawnRoutine(answers));
        TryNotifyFinished(); // The game keeps loading behind the dialog.
    }

    IEnumerator SpawnRoutine(DS_UserConsent_Persistent answers)
    {
        var blueprint = _consent.ConsentFlowBlueprint;
        if (blueprint is null)
        {
            var load = _consent.ConsentFlowBlueprintLoadable.LoadAsset();
            yield return load;
            blueprint = load.Result;
        }
        if (blueprint is null)
        {
            Log.Error("There is no consent dialog to show.", this);
            // Only the dialog is missing then; the start-up step has already reported that it
            // finished.
            yield break;
        }

        var dialog = _consent.ConsentFlowInstance = Objects.Clone(blueprint);
        var actor = dialog.GetComponent<Actor>()!;
        // The order matters: initializing publishes the panel that the next line fills, and
        // beginning creates the links from it and registers for the show event raised at the end.
        actor.InitializeIfNot();
        DS_UserConsentPanel.GlobalSingle.PrivacyLinks = _privacyLinks;
        actor.BeginIfNot();
        Scenes.Keep(dialog);
        Log.Info("NORVANE-CONSENT : CONSENT REQUIRED");
        // The dialog exists even when an answer is stored, so a later request can still open it.
        if (answers.UserConsentFlowShown) yield break;
        Log.Info("NORVANE-CONSENT : CONSENT FLOW REQUESTED");
        _showConsentFlow.Raise(null);
    }
}

/// <summary>On some systems, the question about tracking would be asked here. On desktop systems there is none.</summary>
public class ATTRequestInitializeProcess : InitializeProcess
{
    protected override void OnProcess()
    {
        Log.Info("ATTRequestInitializeProcess OnProcess called");
        Log.Info("ATTRequestInitializeProcess finished processing");
        TryNotifyFinished();
    }
}
