namespace Blastrix;

/// <summary>Play commands for the unit's energy.</summary>
static class EnergyPlayCommands
{
    /// <summary>Sets the energy of the current cell.</summary>
    [PlayCommand("charge")]
    static void Charge(float energy)
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();
        unit.FuelAttributeHandler!.RequestHandle(new(energy - unit.FuelAttribute!.Current, null, null, null));
    }
}
