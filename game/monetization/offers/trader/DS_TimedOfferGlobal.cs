namespace Blastrix;

/// <summary>The timed offers, of which one at a time is available. They rotate in this order.</summary>
public class DS_TimedOfferGlobal : DataSet<DS_TimedOfferGlobal>
{
    public TimedOfferData[] TimedOffers = [];
    /// <summary>The minimum number of days between the end of an offer and its next start.</summary>
    public int MinimumDaySpanBetweenSameOffer = 2;
    /// <summary>The minimum number of minutes between the starts of two offers.</summary>
    public int MinimumMinutesBetweenAnyOffer = 30;
}

public class TimedOfferData
{
    /// <summary>The product. The offer is never shown again once the player owns it.</summary>
    public ItemKeyProvider TimedOfferIAPKey;
    public LoadableReferenceHandlerSceneObject TimedOfferMenuNotificationBlueprint = new();
    public GenericKey TimedOfferPanelKey;
    /// <summary>The store's products that together contain the same. Empty if the store does not sell all of it.</summary>
    public ItemKeyProvider[] SameInStore = [];
    public int UnlockedPlayerLevel;
    /// <summary>The duration of the offer.</summary>
    public int OfferLastDurationInDays = 1;
}

/// <summary>The last start of each offer. Dates are in local time; the minimum date means never.</summary>
public class DS_TimedOfferGlobalPersistent : DataSet
{
    public List<TimedOfferPersistentData> TimedOffersPersistentData = [];
    public DateTime LastAnyOfferShownTime;
    /// <summary>The index at which the next search starts.</summary>
    public int LastShownOfferIndex = -1;

    public TimedOfferPersistentData? GetPersistentData(TimedOfferData offer) =>
        TimedOffersPersistentData.Find(saved => saved.IAPMinimizedKey == offer.TimedOfferIAPKey.MinimizedKey);

    /// <summary>
    /// Adds an entry for each new offer. It does not save: a save at this point would make a new game look like a continued one.
    /// </summary>
    public void ValidateSaveData(TimedOfferData[] offers)
    {
        foreach (var offer in offers.Where(offer => GetPersistentData(offer) is null))
            TimedOffersPersistentData.Add(new() { IAPMinimizedKey = offer.TimedOfferIAPKey.MinimizedKey });
    }
}

public class TimedOfferPersistentData
{
    public string IAPMinimizedKey = "";
    public DateTime LastShownTime;
}

public class MNF_TimedOfferGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TimedOfferGlobal> _timedOfferGlobal = new();
    [Authored] DSInstaller<DS_TimedOfferGlobalPersistent> _timedOfferGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _timedOfferGlobal.InstallField(actor);
        _timedOfferGlobalPersistent.InstallField(actor);
        GlobalDataSets.GetDataSet<DS_TimedOfferGlobalPersistent>().ValidateSaveData(DS_TimedOfferGlobal.GlobalSingle.TimedOffers);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_timedOfferGlobal, _timedOfferGlobalPersistent];
}

/// <summary>The offer that a button or a panel is for.</summary>
public class MNF_TimedOfferDataVariable : MBDataSetManifest
{
    [Authored] DSInstaller<RefVar<TimedOfferData>> _timedOfferData = new();

    public override void OnInstallManifestData(IActor? actor) => _timedOfferData.InstallField(actor);
}
