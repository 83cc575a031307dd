namespace Blastrix;

/// <summary>Drills a shaft, drops bombs into it, and explodes them from top to bottom.</summary>
public class State_Bomb_DemolotionDriller : State_WellDriller
{
    /// <summary>How far below the unit the camera is while the bombs fall.</summary>
    const float WatchDepth = 5;

    static readonly Wait _afterBlasts = Wait.Seconds(0.5f);

    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundDataset = new();
    /// <summary>Seconds for which each bomb grows before the next one is dropped.</summary>
    [Authored] float _bombDelay;
    [Authored] float _explosionDelay;
    [Authored] Transform _tempFollowTransform;
    [Authored] BlastrixLightRequest _drillerLightRequest = new();
    [Authored] BlastrixLightRequest _bombsLightRequest = new();
    /// <summary>Dropped, but not exploded yet.</summary>
    readonly Stack<IActor> _bombs = [];

    public int BombCount => BombAttributes.SpawnCount;

    protected override IEnumerator Work()
    {
        (_drillerLightRequest.RequestID, _bombsLightRequest.RequestID) = (Actor.name + "_Driller", Actor.name + "_Bombs");
        Lease.OnEnd(RemoveBombs);
        yield return StartRoutine(TurnNoseDown());

        var head = StartDigging(_drillerLightRequest);
        while (IsDigging) yield return null;
        Timeline.StopIfNot();

        _tempFollowTransform.Position = head.Position;
        Lease.Own(_tempFollowTransform.MoveTo(BelowUnit(WatchDepth), 1));
        Lease.Follow(_tempFollowTransform);
        for (var i = 0; i < BombCount; i++) yield return StartRoutine(DropBomb());

        LightUp(_bombsLightRequest, transform);
        while (_bombs.TryPop(out var bomb)) yield return StartRoutine(Detonate(bomb));
        yield return _afterBlasts;
        Lease.ReturnDefaultFollow();
        Finish("BombWellExplosionState");
    }

    Vector3 BelowUnit(float distance) => (UnitBody.Position - Vector2.UnitY * distance).XYZ();

    IEnumerator DropBomb()
    {
        var bomb = SpawnSubBomb(BelowUnit(1), Quaternion.Identity, useStackedAttributes: true);
        bomb.BeginIfNot();
        _bombs.Push(bomb);
        _soundDataset.Required.PlayRandom(1);
        for (var timer = new Timer(_bombDelay); !timer.IsFinished;)
        {
            timer.Tick();
            bomb.transform.LocalScale = new(timer.Percentage);
            yield return null;
        }
    }

    IEnumerator Detonate(IActor bomb)
    {
        _bombsLightRequest.FollowTarget = bomb.transform;
        Lease.Follow(bomb.transform);
        SetOff(bomb);
        for (var timer = new Timer(_explosionDelay); !timer.IsFinished;)
        {
            if (Clock.Scale < float.Epsilon) Log.Info("time scale 0, " + timer.Percentage);
            timer.Tick();
            yield return null;
        }
    }

    void RemoveBombs()
    {
        while (_bombs.TryPop(out var bomb))
            if (bomb.IsAlive()) bomb.StopIfNot();
    }
}
