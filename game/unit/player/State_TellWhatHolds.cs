using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>If the player aims a blast at something that this or any bomb cannot break, shows a message and pauses automatic fire.</summary>
public class State_TellWhatHolds : MonoStateComponent
{
    /// <summary>How far outside the blast's radius the unit can be from the target.</summary>
    const float UnitReach = 0.6f;
    /// <summary>A little less than the unit's own radius, so that walls at its sides do not count as being in front of it.</summary>
    const float Width = 0.27f;
    /// <summary>If there is a hole in front of the unit that is at least this deep, the unit's width counts.</summary>
    const float Hole = 0.3f;
    /// <summary>At the corner of an obstacle, the unit slides past it if it only has to give way by this much.</summary>
    const float SideStep = 0.6f;
    /// <summary>
    /// An upward blast lifts the unit along a wall, so it is only wasted below a ceiling, whose normal points down. One that only scratches
    /// lifts it less than the crawl does.
    /// </summary>
    const float Upwards = 0.2f, CeilingNormal = -0.7f;

    /// <summary>While they burrow, blasts hit their triggers.</summary>
    static readonly QueryFilter _enemies = new(GetLayer(KnownLayers.Enemy), WithTriggers: true);
    static readonly int _solid =
        GetLayer(KnownLayers.ForeGround, KnownLayers.Environment, KnownLayers.BoundWalls) | GetLayer(KnownLayers.ExplosionEffected, KnownLayers.Enemy);

    [Authored, Resolved] DSGetter<DS_PlayerBlastrix> _player = new();
    [Authored] EventField<ExplosionSignalArgs> _onExplode = new();
    [Authored] EventField<HoldNotice> _blastHeld = new();
    /// <summary>For ground that no bomb can break.</summary>
    [Authored] HoldNotice _bedrock;
    /// <summary>The tag of explosions that are only part of an ability, such as a jump.</summary>
    [Authored] GenericKey _skillGK;
    readonly List<CastHit> _hits = [];
    Vector2 _aim;
    /// <summary>Rock that holds a blast does not protect enemies from it.</summary>
    float _reach, _enemyReach;
    ExplosionSignalArgs _blast;
    bool _isScratch;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onExplode, OnExplode);
        RegisterUpdate(UpdateMode.FixedUpdate, ResumeForTargets);
    }

    void OnExplode(EventArgs _, ExplosionSignalArgs blast)
    {
        if (blast.RequestingActor is not { } bomb || bomb.FinalUser != Actor || bomb.ContainsTag(_skillGK.ID)) return;
        if (!bomb.TryGetDataSet<DS_Bomb>(out var data)) return;
        // Bombs that were thrown by other bombs have no aim.
        _aim = data.SpawnedDirection.XY();
        _isScratch = DS_PlayerLogic.GlobalSingle.IsUpgradeNeededExplosion(blast);
        // Hard rock that a weak blast has already cut is a little further away.
        _reach = blast.ExplosionRadius * (_isScratch ? 2 : 1) + UnitReach;
        _enemyReach = Math.Max(blast.ExplosionRadius, blast.OpenRadius / 2) + UnitReach;
        if (_aim == default || IsEnemyInReach) return;
        _blast = blast;
        if (!IsHeld(_aim, blast, out var notice) || IsWayPast()) return;
        // The unit can also climb out of its hole while it is held. That takes it to other rock, but not to softer rock.
        if (_isScratch) _player.Required.HoldAutoFire(_aim, Position, -DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth);
        else _player.Required.HoldAutoFire(_aim, Position);
        if (notice is not null) _blastHeld.Raise(Actor, notice);
    }

    Vector2 Position => Actor.MovementTransform.Position.XY();
    bool IsEnemyInReach => Physics.OverlapCircle(Position, _enemyReach, _enemies) is not null;

    /// <summary>
    /// Returns whether the blast cannot break what is in front of the unit. The notice is null if the object itself shows what breaks it.
    /// </summary>
    bool IsHeld(Vector2 aim, ExplosionSignalArgs blast, out HoldNotice? notice)
    {
        notice = null;
        if (FindTarget(aim) is not { Collider: { } target } hit || !_isScratch && aim.Y > Upwards && hit.Normal.Y > CeilingNormal) return false;
        if (target.GetComponentInParent<Unbreakable>() is not { } marked) return IsImmune(target, blast, out notice);
        notice = marked.Notice;
        return true;
    }

    CastHit FindTarget(Vector2 aim)
    {
        Physics.Raycast(Position, aim, _reach, _solid, _hits);
        var ahead = NearestObstacle();
        Physics.CircleCast(Position, Width, aim, _reach, _solid, _hits);
        var beside = NearestObstacle();
        // A narrow tunnel through the obstacle does not let the unit pass.
        return !ahead || beside && beside.Distance + Width + Hole < ahead.Distance ? beside : ahead;
    }

    bool IsWayPast() => !_isScratch && (IsWayPast(SideStep) || IsWayPast(-SideStep));

    /// <summary>Returns whether the blast cuts everything in front of a unit that is this far to the left.</summary>
    bool IsWayPast(float left)
    {
        var aim = Vector2.Normalize(_aim);
        Physics.CircleCast(Position + new Vector2(-aim.Y, aim.X) * left, Width, aim, _reach, _solid, _hits);
        var cutsAny = false;
        foreach (var hit in _hits)
        {
            if (LetsPass(hit.Collider!)) continue;
            if (hit.Collider!.GetComponentInParent<Unbreakable>() is not null || IsImmune(hit.Collider, _blast, out _)) return false;
            cutsAny = true;
        }
        return cutsAny;
    }

    CastHit NearestObstacle()
    {
        foreach (var hit in _hits)
            if (!LetsPass(hit.Collider!)) return hit;
        return default;
    }

    // In front of the map's side walls are others without a mark, which only keep the unit inside.
    static bool LetsPass(Collider target) => target.GetComponentInParent<Unbreakable>() is { } marked
        ? marked.GetComponentInChildren<IPassable>() is { IsPassable: true }
        : target.sceneObject.Layer == (int)KnownLayers.BoundWalls;

    /// <summary>
    /// Returns whether the target is ground that this blast cannot cut, or only scratches. The notice is null if
    /// the player is told the reason elsewhere.
    /// </summary>
    bool IsImmune(Collider target, ExplosionSignalArgs blast, out HoldNotice? notice)
    {
        notice = null;
        var cell = target.GetComponentInParent<IActor>();
        if (DS_TerrainCellItem.Of(cell) is not { } ground) return false;
        if (!ground.Refuses(blast.DamageBlueprint)) return _isScratch;
        if (cell!.GetDataSet<DS_Destructible>().onExplosionDenied is null) notice = _bedrock;
        return true;
    }

    /// <summary>
    /// The player may stand on a floor that holds and wait for an enemy, find something in hard rock that breaks, or slide to the corner of
    /// an obstacle.
    /// </summary>
    void ResumeForTargets()
    {
        if (_player.Required.IsAutoFireHeld && (IsEnemyInReach || IsBreakable(FindTarget(_aim).Collider) || IsWayPast())) _player.Required.ReleaseAutoFire();
    }

    static bool IsBreakable(Collider? target) => target is not null && target.sceneObject.Layer != (int)KnownLayers.Environment
        && target.GetComponentInParent<Unbreakable>() is null && DS_TerrainCellItem.Of(target.GetComponentInParent<IActor>()) is null;
}
