namespace Blastrix;

/// <summary>Sets the camera shake of the default bomb to its remote value.</summary>
public class SAB_SetDefaultBombShakeRemote : AmbrelApplicationBehaviour
{
    DS_BlastrixGARemoteConfig? _blastrixGARemoteConfig;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _blastrixGARemoteConfig = DS_BlastrixGARemoteConfig.GlobalSingle;
        _blastrixGARemoteConfig.onDefaultBombScreenShakeChanged += OnShakeValueChanged;
        OnShakeValueChanged(_blastrixGARemoteConfig.DefaultBombScreenShake);
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (_blastrixGARemoteConfig is not null) _blastrixGARemoteConfig.onDefaultBombScreenShakeChanged -= OnShakeValueChanged;
    }

    void OnShakeValueChanged(int shakeRaw) =>
        _blastrixGARemoteConfig!.DefaultItemKeyProvider!.GetDataSet<DS_BombItem>().ScreenShakeMultiplier =
            (float)shakeRaw / DS_BlastrixGARemoteConfig.DefaultBombShakeDivisor;
}
