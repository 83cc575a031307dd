namespace Blastrix;

/// <summary>The offers that come one at a time and stay for some days. They take turns in this order.</summary>
public class DS_TimedOfferGlobal : DataSet<DS_TimedOfferGlobal>
{
    public TimedOfferData[] TimedOffers = [];
    /// <summary>How many days an offer rests once its time is over.</summary>
    public int MinimumDaySpanBetweenSameOffer = 2;
    /// <summary>How many minutes after the arrival of one offer the next can come.</summary>
    public int MinimumMinutesBetweenAnyOffer = 30;
}

public class TimedOfferData
{
    /// <summary>The product. Whoever owns it never sees the offer again.</summary>
    public ItemKeyProvider TimedOfferIAPKey;
    public LoadableReferenceHandlerSceneObject TimedOfferMenuNotificationBlueprint = new();
    public GenericKey TimedOfferPanelKey;
    public int UnlockedPlayerLevel;
    /// <summary>How long the offer stays.</summary>
    public int OfferLastDurationInDays = 1;
}

/// <summary>When each offer was last there. All dates are local, the lowest one meaning never.</summary>
public class DS_TimedOfferGlobalPersistent : DataSet
{
    public List<TimedOfferPersistentData> TimedOffersPersistentData = [];
    public DateTime LastAnyOfferShownTime;
    /// <summary>Where the next search begins.</summary>
    public int LastShownOfferIndex = -1;

    public TimedOfferPersistentData? GetPersistentData(TimedOfferData offer) =>
        TimedOffersPersistentData.Find(saved => saved.IAPMinimizedKey == offer.TimedOfferIAPKey.MinimizedKey);

    /// <summary>Adds the offers that the save does not know yet. They are saved with whatever is saved next.</summary>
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

/// <summary>Tells a button or a panel which offer it is for.</summary>
public class MNF_TimedOfferDataVariable : MBDataSetManifest
{
    [Authored] DSInstaller<RefVar<TimedOfferData>> _timedOfferData = new();

    public override void OnInstallManifestData(IActor? actor) => _timedOfferData.InstallField(actor);
}
