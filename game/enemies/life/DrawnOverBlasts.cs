namespace Blastrix;

/// <summary>
/// While enabled, draws an enemy's figure in front of fire and smoke, so that the blast that kills it does not hide its death.
/// </summary>
public class DrawnOverBlasts : Component
{
    /// <summary>The range of sorting orders that the parts of a figure use.</summary>
    const int FigureDepth = 12;

    [Authored] Transform _figure;
    Renderer[] _parts = [];

    // Still below the player's unit.
    static int Lift => DrawOrders.Get("Unit") - FigureDepth - DrawOrders.Get("Enemies");

    protected override void WhenEnabled()
    {
        _parts = _figure.GetComponentsInChildren<Renderer>(includeInactive: true);
        foreach (var part in _parts) part.SortingOrder += Lift;
    }

    protected override void WhenDisabled()
    {
        foreach (var part in _parts) part.SortingOrder -= Lift;
    }
}
