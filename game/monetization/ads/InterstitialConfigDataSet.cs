/*
 * Stores two pauses for interstitials and offers events for changes to them. Nothing here measures
 * time or holds an ad back: code that shows interstitials has to read the values, for example
 * through IBaseInterstitialConfigData, under which the data set is bound.
 * NonPersistentAdDataManifest installs the set for the actor that it is given.
 */
namespace Blastrix;

/// <summary>How long the player is left alone between two ads, in seconds.</summary>
public interface IBaseInterstitialConfigData : IBindableData
{
    event Action<IActor?, float, float> onMinInterstitialIntervalChanged;
    float MinInterstitialInterval { get; set; }
    event Action<IActor?, float, float> onAfterRVNoInterDurationChanged;
    /// <summary>After a video that he chose to watch.</summary>
    float AfterRVNoInterDuration { get; set; }
}

public class InterstitialConfigDataSet : DataSet, IBaseInterstitialConfigData
{
    [Authored] float _minInterstitialInterval = 22;
    [Authored] float _afterRVNoInterDuration = 30;

    public event Action<IActor?, float, float>? onMinInterstitialIntervalChanged;
    public event Action<IActor?, float, float>? onAfterRVNoInterDurationChanged;

    /// <summary>
    /// The value is handed on without a range check here, so the caller must keep it to zero or
    /// more seconds.
    /// </summary>
    public float MinInterstitialInterval { get => _minInterstitialInterval; set => Change(ref _minInterstitialInterval, value, onMinInterstitialIntervalChanged); }
    public float AfterRVNoInterDuration { get => _afterRVNoInterDuration; set => Change(ref _afterRVNoInterDuration, value, onAfterRVNoInterDurationChanged); }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBaseInterstitialConfigData>(context);
    }
}

public class NonPersistentAdDataManifest : MBDataSetManifest
{
    [Authored] DSInstaller<InterstitialConfigDataSet> _interstitialConfigData = new();

    public override void OnInstallManifestData(IActor? actor) => _interstitialConfigData.InstallField(actor);
}
