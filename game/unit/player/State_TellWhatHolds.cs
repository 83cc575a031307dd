using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>Says so when the player aims a blast at something that no bomb breaks, or not this one, and makes the auto mode wait.</summary>
public class State_TellWhatHolds : MonoStateComponent
{
    /// <summary>How far beyond the blast's radius the unit can still be from what it is aimed at.</summary>
    const float UnitReach = 0.6f;

    static readonly int _solid =
        GetLayer(KnownLayers.ForeGround, KnownLayers.Environment, KnownLayers.BoundWalls) | GetLayer(KnownLayers.ExplosionEffected, KnownLayers.Enemy);

    [Authored, Resolved] DSGetter<DS_PlayerBlastrix> _player = new();
    [Authored] EventField<ExplosionSignalArgs> _onExplode = new();
    [Authored] EventField<HoldNotice> _blastHeld = new();
    /// <summary>For ground that refuses every bomb.</summary>
    [Authored] HoldNotice _bedrock;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onExplode, OnExplode);
    }

    void OnExplode(EventArgs _, ExplosionSignalArgs blast)
    {
        if (blast.RequestingActor is not { } bomb || bomb.FinalUser != Actor || !bomb.TryGetDataSet<DS_Bomb>(out var data)) return;
        var (from, aim) = (Actor.MovementTransform.Position, data.SpawnedDirection);
        // What comes out of another bomb is aimed at nothing.
        if (aim == default || Raycast(from, aim, blast.ExplosionRadius + UnitReach, _solid) is not { Collider: { } target }) return;

        var notice = target.GetComponentInParent<Unbreakable>()?.Notice;
        if (notice is null)
        {
            var cell = target.GetComponentInParent<IActor>();
            if (DS_TerrainCellItem.Of(cell)?.Refuses(blast.DamageBlueprint) != true) return;
            // Ground that takes another bomb names it itself.
            if (cell!.GetDataSet<DS_Destructible>().onExplosionDenied is null) notice = _bedrock;
        }
        _player.Required.HoldAutoFire(aim.XY());
        if (notice is not null) _blastHeld.Raise(Actor, notice);
    }
}
