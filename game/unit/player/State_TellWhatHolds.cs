using static Blastrix.BrixLayersHelper;

namespace Blastrix;

/// <summary>If the player aims a blast at something that this or any bomb cannot break, shows a message and pauses automatic fire.</summary>
public class State_TellWhatHolds : MonoStateComponent
{
    /// <summary>How far outside the blast's radius the unit can be from the target.</summary>
    const float UnitReach = 0.6f;

    static readonly int _solid =
        GetLayer(KnownLayers.ForeGround, KnownLayers.Environment, KnownLayers.BoundWalls) | GetLayer(KnownLayers.ExplosionEffected, KnownLayers.Enemy);

    [Authored, Resolved] DSGetter<DS_PlayerBlastrix> _player = new();
    [Authored] EventField<ExplosionSignalArgs> _onExplode = new();
    [Authored] EventField<HoldNotice> _blastHeld = new();
    /// <summary>For ground that no bomb can break.</summary>
    [Authored] HoldNotice _bedrock;
    /// <summary>The tag of explosions that are only part of an ability, such as a jump.</summary>
    [Authored] GenericKey _skillGK;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onExplode, OnExplode);
    }

    void OnExplode(EventArgs _, ExplosionSignalArgs blast)
    {
        if (blast.RequestingActor is not { } bomb || bomb.FinalUser != Actor || bomb.ContainsTag(_skillGK.ID)) return;
        if (!bomb.TryGetDataSet<DS_Bomb>(out var data)) return;
        var (from, aim) = (Actor.MovementTransform.Position, data.SpawnedDirection);
        // Bombs that were thrown by other bombs have no aim.
        if (aim == default || Raycast(from, aim, blast.ExplosionRadius + UnitReach, _solid) is not { Collider: { } target }) return;

        var marked = target.GetComponentInParent<Unbreakable>();
        if (marked?.GetComponentInChildren<IPassable>() is { IsPassable: true }) return;
        var notice = marked?.Notice;
        if (notice is null)
        {
            var cell = target.GetComponentInParent<IActor>();
            if (DS_TerrainCellItem.Of(cell)?.Refuses(blast.DamageBlueprint) != true) return;
            // Ground that requires another bomb shows that bomb itself.
            if (cell!.GetDataSet<DS_Destructible>().onExplosionDenied is null) notice = _bedrock;
        }
        _player.Required.HoldAutoFire(aim.XY());
        if (notice is not null) _blastHeld.Raise(Actor, notice);
    }
}
