/*
 * On entry, writes the prefixed count to the labels, plays the optional particles and requests the
 * icon for the item key. The key and count are read at that moment, so they must already be on the
 * display; ObtainedItemDisplaysState.Fill writes them.
 */
namespace Blastrix;

/// <summary>Shows the icon and count of a reward on its display.</summary>
public class State_ObtainedItem : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ObtainedItemDisplay> _obtainedItem = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var display = _obtainedItem.Required;
        foreach (var label in display.GivenItemCountTexts) label.Text = display.RewardCountPrefix + display.GivenItemCount;
        if (display.Particle.IsAlive()) display.Particle.Play();

        var icon = new IconRequester_Images(display.IconGetterRequestID, display.GivenItemCount, display.Icons);
        // Registered before the request is made, so the release is already in place however the
        // request goes.
        UntilExit(icon.Release);
        icon.Request(_itemKeyDataset.Value);
    }
}

public class DS_ObtainedItemDisplay : DataSet
{
    public Label[] GivenItemCountTexts = [];
    public Image[] Icons = [];
    public ParticleSystem? Particle;
    public string IconGetterRequestID = "ObtainedItem";
    public string RewardCountPrefix = "x";

    /// <summary>
    /// Changing it after State_ObtainedItem has entered does not update the labels.
    /// State_ObtainedItemBombCard subtracts it from the owned cards to find where its count starts.
    /// </summary>
    public int GivenItemCount { get; set; }
    /// <summary>The request ID of the panel that shows the item; null in a summary.</summary>
    public string? SpawnRequestID { get; set; }
}

public class MNF_ObtainedItemDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ObtainedItemDisplay> _obtainedItem = new();

    public override void OnInstallManifestData(IActor? actor) => _obtainedItem.InstallField(actor);
}
