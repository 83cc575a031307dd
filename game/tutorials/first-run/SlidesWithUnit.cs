namespace Blastrix;

/// <summary>Keeps a sign above or below the unit, so that one sign is enough for the whole width of the map.</summary>
public class SlidesWithUnit : Component
{
    protected override void WhenTicked()
    {
        if (BrixGameStateProvider.IsPlayerReleased)
            transform.Position = transform.Position with { X = BRIXPlayerHelper_Blastrix.MovementTransform.Position.X };
    }
}
