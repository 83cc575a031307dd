using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>
/// If the player aims a blast at something that this or any bomb cannot break, shows a message and pauses automatic fire. Also says once how
/// to climb, if blasts upwards do not reach anything.
/// </summary>
public class State_TellWhatHolds : MonoStateComponent
{
    /// <summary>Added to the blast's radius, because the unit stops half its width in front of what it runs into.</summary>
    const float UnitReach = 0.6f;
    /// <summary>
    /// A hole in the obstacle only counts as a way if it is deeper than this. Otherwise, every notch would hide the obstacle.
    /// </summary>
    const float Hole = 0.3f;
    /// <summary>How far the unit slides sideways by itself. Prevents a message at each corner that it gets around.</summary>
    const float SideStep = 0.6f;
    /// <summary>
    /// After this many blasts at a corner without moving further than the progress, the unit is stuck there. Prevents endless automatic
    /// fire.
    /// </summary>
    const int MaxCornerBlasts = 4;
    const float CornerProgress = 0.5f;
    /// <summary>So many blasts into the open air above are no accident.</summary>
    const int BlastsBeforeAdvice = 3;
    /// <summary>
    /// A blast that points further up than the first value lifts the unit along a wall. It is only wasted below a ceiling, whose normal
    /// points further down than the second. Prevents a message while the player climbs.
    /// </summary>
    const float Upwards = 0.2f, CeilingNormal = -0.7f;

    /// <summary>Includes triggers, which blasts hit while an enemy burrows.</summary>
    static readonly QueryFilter _enemies = new(GetLayer(KnownLayers.Enemy), WithTriggers: true);

    [Authored, Resolved] DSGetter<DS_PlayerBlastrix> _player = new();
    [Authored] EventField<ExplosionSignalArgs> _onExplode = new();
    [Authored] EventField<HoldNotice> _blastHeld = new();
    /// <summary>For ground that no bomb can break.</summary>
    [Authored] HoldNotice _bedrock;
    [Authored] HoldNotice _openAir;
    /// <summary>The tag of explosions that are only part of an ability, such as a jump.</summary>
    [Authored] GenericKey _skillGK;
    Vector2 _aim;
    float _reach;
    ExplosionSignalArgs _blast;
    /// <summary>From the unit to its last bomb.</summary>
    Vector2 _bombOffset;
    bool _isScratch;
    (Vector2 Position, int Blasts) _corner;
    HoldNotice? _lastNotice;
    int _blastsIntoAir;

    protected override void OnEnter()
    {
        base.OnEnter();
        _blastsIntoAir = 0;
        RegisterToEventField(_onExplode, OnExplode);
        RegisterUpdate(UpdateMode.FixedUpdate, WatchWhileHeld);
    }

    void OnExplode(EventArgs _, ExplosionSignalArgs blast)
    {
        if (blast.RequestingActor is not { } bomb || bomb.FinalUser != Actor || bomb.ContainsTag(_skillGK.ID)) return;
        if (!bomb.TryGetDataSet<DS_Bomb>(out var data)) return;
        // Bombs that were thrown by other bombs have no aim.
        _aim = data.SpawnedDirection.XY();
        _isScratch = DS_PlayerLogic.GlobalSingle.IsUpgradeNeededExplosion(blast);
        // A weak blast has already cut the surface of the hard rock, so look further.
        _reach = blast.ExplosionRadius * (_isScratch ? 2 : 1) + UnitReach;
        (_blast, _bombOffset, _lastNotice) = (blast, blast.Position.XY() - Position, null);
        if (_aim == default || Reaches(blast.Position.XY(), blast.EnemyRadius)) return;
        AdviseToClimb();
        if (!IsHeld(_aim, blast, out var notice)) return;
        if (SlidesPast())
        {
            _corner.Blasts++;
            return;
        }
        // The unit can climb out of its hole, but the rock beside it is just as hard. So fire only resumes above the hard rock.
        if (!AreBombsFree)
            _player.Required.HoldAutoFire(_aim, Position, _isScratch ? -DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth : null);
        if (notice is not null) Tell(notice);
    }

    /// <summary>Then nothing is saved by a pause.</summary>
    bool AreBombsFree => Actor.TryGetDataSet<IBlastrixBombBlueprintController>()?.HasInfiniteDefaultBombBoost() is true;

    void AdviseToClimb()
    {
        if (_blastsIntoAir >= BlastsBeforeAdvice) return;
        if (_aim.Y > Upwards && !ObstacleAhead.Find(Position, _aim, _reach) && ++_blastsIntoAir == BlastsBeforeAdvice) Tell(_openAir);
    }

    void Tell(HoldNotice notice)
    {
        if (notice == _lastNotice) return;
        _lastNotice = notice;
        _blastHeld.Raise(Actor, notice);
    }

    Vector2 Position => Actor.MovementTransform.Position.XY();
    /// <summary>Whether the next bomb would hurt an enemy. Rock that holds its blast does not protect them.</summary>
    bool IsEnemyInReach => Reaches(Position + _bombOffset, _blast.EnemyRadius);

    static bool Reaches(Vector2 bomb, float radius) => Physics.OverlapCircle(bomb, radius, _enemies) is not null;

    /// <summary>
    /// Returns whether the blast cannot break what is in front of the unit. The notice is null if the object itself shows what breaks it.
    /// </summary>
    bool IsHeld(Vector2 aim, ExplosionSignalArgs blast, out HoldNotice? notice)
    {
        notice = null;
        if (FindTarget(aim) is not { Collider: { } target } hit || !_isScratch && aim.Y > Upwards && hit.Normal.Y > CeilingNormal)
            return false;
        if (target.GetComponentInParent<Unbreakable>() is not { } marked) return IsImmune(target, blast, out notice);
        notice = marked.Notice;
        return true;
    }

    CastHit FindTarget(Vector2 aim)
    {
        var ahead = ObstacleAhead.FindInMiddle(Position, aim, _reach);
        var beside = ObstacleAhead.Find(Position, aim, _reach);
        // A narrow tunnel through the obstacle does not let the unit pass.
        return !ahead || beside && beside.Distance + ObstacleAhead.Width + Hole < ahead.Distance ? beside : ahead;
    }

    bool SlidesPast()
    {
        if (!Actor.GetDataSet<DS_InputDataset>().HasDirectionalInput) return false; // it only slides if it is steered
        if (_isScratch || !IsWayPast(SideStep) && !IsWayPast(-SideStep)) return false;
        if (Vector2.Distance(Position, _corner.Position) > CornerProgress) _corner = (Position, 0);
        return _corner.Blasts < MaxCornerBlasts;
    }

    /// <summary>Returns whether the blast cuts everything in front of a unit that is this far to the left.</summary>
    bool IsWayPast(float left)
    {
        var aim = Vector2.Normalize(_aim);
        var cutsAny = false;
        foreach (var hit in ObstacleAhead.FindAll(Position + new Vector2(-aim.Y, aim.X) * left, aim, _reach))
        {
            if (hit.Collider!.GetComponentInParent<Unbreakable>() is not null || IsImmune(hit.Collider, _blast, out _)) return false;
            cutsAny = true;
        }
        return cutsAny;
    }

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
    /// The player may stand on a floor that holds and wait for an enemy, find something in hard rock that breaks, slide to the corner of an
    /// obstacle, or drive on to the next one.
    /// </summary>
    void WatchWhileHeld()
    {
        if (!_player.Required.IsAutoFireHeld) return;
        _aim = _player.Required.HeldTowards;
        _isScratch |= -Position.Y > DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth; // the last blast can have been a stronger bomb's
        var target = FindTarget(_aim);
        if (AreBombsFree || IsEnemyInReach || IsBreakable(target.Collider) || SlidesPast()) _player.Required.ReleaseAutoFire();
        else if (target.Distance < UnitReach && target.Collider?.GetComponentInParent<Unbreakable>() is { } marked)
        {
            _player.Required.StayHeldAt(Position);
            Tell(marked.Notice);
        }
    }

    static bool IsBreakable(Collider? target) => target is not null
        && target.sceneObject.Layer is not ((int)KnownLayers.Environment or (int)KnownLayers.Enemy)
        && target.GetComponentInParent<Unbreakable>() is null && DS_TerrainCellItem.Of(target.GetComponentInParent<IActor>()) is null;
}
