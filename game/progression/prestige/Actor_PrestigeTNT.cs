namespace Blastrix;

public interface IPrestigeTNTActor : IBindableData
{
    bool IsPrestigeTNTWorking { get; }

    /// <summary>Completes when the cut-scene has ended. The result is whether the map was reset.</summary>
    /// <param name="onReset">
    /// Called in the frame of the reset. The reset must be recorded there, so that both are saved together: the game may be closed during
    /// the cut-scene.
    /// </param>
    Task<bool> RequestPrestigeTNTExplosion(Action onReset);
}

/// <summary>
/// The prestige cut-scene: the unit is thrown into a safety cage, the TNT explodes, and the unit returns to an intact map.
/// </summary>
public class Actor_PrestigeTNT : Actor_BlastScene, IPrestigeTNTActor
{
    [Authored] EventField<bool> _rebasePlatformDarknessFadeRequest = new();
    [Authored] SceneObject _container;
    [Authored] Transform _tntStartSnapPoint;
    [Authored] float _startDelay = 0.5f;
    [Authored] Spline _initialMovementSpline;
    [Authored] float _initialMovementSpeed = 5;

    public bool IsPrestigeTNTWorking => IsPlaying;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.ShareDataSet<IPrestigeTNTActor>(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        DataSetRegistry<IPrestigeTNTActor>.ShareData(this as IPrestigeTNTActor);
        BrixGameStateProvider.onPlayerInBaseChanged += ShowIfAvailable;
        ShowIfAvailable(BrixGameStateProvider.PlayerInBase);
    }

    protected override void OnStop()
    {
        DataSetRegistry<IPrestigeTNTActor>.UnShareData(this as IPrestigeTNTActor);
        BrixGameStateProvider.onPlayerInBaseChanged -= ShowIfAvailable;
        base.OnStop();
    }

    public Task<bool> RequestPrestigeTNTExplosion(Action onReset) => Play(PlayScene, onReset);

    void ShowIfAvailable(bool isInBase) =>
        _container.SetActive(GlobalServices.TryGetService<IPrestigeResetService>(out var prestige) && prestige.PrestigeAvailable);

    async Task PlayScene()
    {
        _rebasePlatformDarknessFadeRequest.Raise(this, false);
        Hold();
        Unit.Position = _tntStartSnapPoint.Position;
        await Pause(_startDelay);
        SoundAlarm();
        await MoveIntoCage(FollowPath);
        await Explode();
        await Pause(3.5f);
        await Release();
    }

    async Task FollowPath()
    {
        for (var travelled = 0f; travelled < _initialMovementSpline.Length; travelled += _initialMovementSpeed * Clock.Delta)
        {
            Unit.Position = _initialMovementSpline.PointAtDistance(travelled);
            await NextFrame();
        }
        Unit.Position = _initialMovementSpline.PointAt(1);
    }
}
