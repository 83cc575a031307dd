namespace Blastrix;

/// <summary>Makes a tutorial's object fall when the rock around it is gone, so that it is never out of the unit's reach.</summary>
public class SinksWithoutGround : Component
{
    const float Speed = 5, HighestAboveUnit = 1;
    static readonly QueryFilter _ground = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround));

    [Authored] float _reach = 0.3f;
    [Authored] float _lowestY;
    /// <summary>For objects that the tutorial needs: if the player digs past it, it follows the unit down.</summary>
    [Authored] bool _followsUnitDown;

    protected override void WhenTicked()
    {
        var position = transform.Position;
        if (position.Y <= _lowestY || !BrixGameStateProvider.IsPlayerReleased) return;
        var isLeftBehind = _followsUnitDown && position.Y > BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y + HighestAboveUnit;
        if (isLeftBehind || Physics.OverlapCircle(position.XY(), _reach, _ground) is null)
            transform.Position = position - Vector3.UnitY * (Speed * Clock.Delta);
    }
}
