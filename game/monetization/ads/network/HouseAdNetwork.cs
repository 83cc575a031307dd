namespace Blastrix;

/// <summary>Errors that tests can simulate in the game's own ad network.</summary>
public enum AdFault
{
    None,
    FailToLoad,
    FailToShow,
    /// <summary>Show requests are delayed until this setting is changed.</summary>
    Wait,
    /// <summary>The reward and hidden callbacks are each raised twice.</summary>
    DeliverTwice,
}

/// <summary>The game's own ad network. It works offline and only shows gameplay tips.</summary>
public class HouseAdNetwork : IAdNetwork
{
    AdFault _fault;
    Action? _heldShows;

    public HouseAdNetwork() => (Interstitial, Rewarded, Banner) = (new Videos(this, false), new Videos(this, true), new Banners(this));

    public event Action<AdNetworkConfiguration>? Initialized;

    public bool IsInitialized { get; private set; }
    public bool? HasUserConsent { get; set; }
    public IVideoAdFormat Interstitial { get; }
    public IVideoAdFormat Rewarded { get; }
    public IBannerAdFormat Banner { get; }
    /// <summary>Null while there is no screen for tips; loading then fails.</summary>
    public RewardedClipState? Screen { get; set; }

    public AdFault Fault
    {
        get => _fault;
        set
        {
            (_fault, var held, _heldShows) = (value, _heldShows, null);
            held?.Invoke();
        }
    }

    // The game's own tips earn nothing.
    static AdInfo InfoOf(string adUnit) => new("House", adUnit);

    bool CanLoad => Screen is not null && _fault != AdFault.FailToLoad;

    public void Initialize(string sdkKey, string userId, bool isVerbose, IReadOnlyList<string> adUnits)
    {
        if (isVerbose) Log.Info("House ads serve " + string.Join(", ", adUnits));
        IsInitialized = true;
        // Report that consent is required, so that the privacy dialog is always available.
        Initialized.InvokeSafe(new(ConsentApplies: true));
    }

    class Videos(HouseAdNetwork network, bool isRewarded) : IVideoAdFormat
    {
        readonly HashSet<string> _loaded = [];

        public event Action<string, AdInfo>? Loaded, Displayed, Hidden, RevenuePaid;
        public event Action<string, AdError>? LoadFailed;
        public event Action<string, AdError, AdInfo>? DisplayFailed;
        public event Action<string, AdReward, AdInfo>? RewardReceived;
        // A tip has no link.
        public event Action<string, AdInfo>? Clicked { add { } remove { } }

        public bool IsReady(string adUnit) => _loaded.Contains(adUnit);

        public void Load(string adUnit)
        {
            if (!network.CanLoad)
            {
                LoadFailed?.Invoke(adUnit, AdError.NothingToShow);
                return;
            }
            _loaded.Add(adUnit);
            Loaded?.Invoke(adUnit, InfoOf(adUnit));
        }

        public void Show(string adUnit)
        {
            if (network._fault == AdFault.Wait) network._heldShows += () => Show(adUnit);
            else if (network._fault == AdFault.FailToShow || network.Screen is not { } screen) DisplayFailed?.Invoke(adUnit,
            AdError.NothingToShow, InfoOf(adUnit));
            else if (screen.IsPlaying) DisplayFailed?.Invoke(adUnit, AdError.ScreenBusy, InfoOf(adUnit));
            else if (!_loaded.Remove(adUnit)) DisplayFailed?.Invoke(adUnit, AdError.NotLoaded, InfoOf(adUnit));
            else
            {
                screen.Play(isRewarded, wasWatched => End(adUnit, wasWatched));
                Displayed?.Invoke(adUnit, InfoOf(adUnit));
                RevenuePaid?.Invoke(adUnit, InfoOf(adUnit));
            }
        }

        void End(string adUnit, bool wasWatched)
        {
            var times = network._fault == AdFault.DeliverTwice ? 2 : 1;
            try
            {
                for (var i = 0; i < times && isRewarded && wasWatched; i++) RewardReceived?.Invoke(adUnit, new("Boost", 1), InfoOf(adUnit));
            }
            finally
            {
                for (var i = 0; i < times; i++) Hidden?.Invoke(adUnit, InfoOf(adUnit));
            }
        }
    }

    class Banners(HouseAdNetwork network) : IBannerAdFormat
    {
        bool _exists;

        public event Action<string, AdInfo>? Loaded, RevenuePaid;
        public event Action<string, AdError>? LoadFailed;
        public event Action<string, AdInfo>? Clicked { add { } remove { } }

        public void Create(string adUnit)
        {
            _exists = true;
            if (network.CanLoad) Loaded?.Invoke(adUnit, InfoOf(adUnit));
            else LoadFailed?.Invoke(adUnit, AdError.NothingToShow);
        }

        public void Show(string adUnit)
        {
            network.Screen?.ShowBanner(_exists);
            if (_exists && network.Screen is not null) RevenuePaid?.Invoke(adUnit, InfoOf(adUnit));
        }

        public void Hide(string adUnit) => network.Screen?.ShowBanner(false);

        public void Destroy(string adUnit)
        {
            _exists = false;
            Hide(adUnit);
        }
    }
}
