namespace Blastrix;

/// <summary>Keeps a sign above or below the unit, so that one is enough for something as wide as the map.</summary>
public class SlidesWithUnit : Component
{
    protected override void WhenTicked()
    {
        if (BrixGameStateProvider.IsPlayerReleased)
            transform.Position = transform.Position with { X = BRIXPlayerHelper_Blastrix.MovementTransform.Position.X };
    }
}
