/*
 * Fades the sprite each tick towards the opacity that fits the position of the player's unit.
 */
namespace Blastrix;

/// <summary>Makes a sprite above a pinball table see-through while the ball is below it.</summary>
public class PinballCover : Component
{
    const float FadeSeconds = 0.12f, OpacityAboveBall = 0.4f;

    SpriteRenderer _sprite = null!;

    protected override void WhenCreated() => _sprite = GetComponent<SpriteRenderer>()!;

    protected override void WhenTicked()
    {
        var goal = IsAboveBall() ? OpacityAboveBall : 1;
        // A full fade would take 0.12 seconds, so 1 to 0.4 takes about 0.07. The clamp stops
        // exactly at the goal.
        var step = Clock.Delta / FadeSeconds;
        _sprite.Color = _sprite.Color with { A = goal.Clamp(_sprite.Color.A - step, _sprite.Color.A + step) };
    }

    bool IsAboveBall()
    {
        if (BRIXPlayerHelper_Blastrix.BlastrixActor is null || _sprite.SortingOrder < DrawOrders.Get("Unit")) return false;
        var bounds = _sprite.Bounds;
        // Takes the bounds' own depth, so only X and Y decide.
        return bounds.Contains(BRIXPlayerHelper_Blastrix.MovementTransform.Position with { Z = bounds.Center.Z });
    }
}
