namespace Blastrix;

/// <summary>Play commands for skins.</summary>
static class SkinPlayCommands
{
    /// <summary>Puts the skin on as the unit panel would, whether or not it is unlocked.</summary>
    [PlayCommand("skin")]
    static void Wear(ItemKeyProvider skin) => GlobalDataSets.GetDataSet<IVar<string>>().Value = skin.Key;

    /// <summary>Takes all of the unit's health.</summary>
    [PlayCommand("wreck")]
    static void Wreck()
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();
        unit.HealthAttributeHandler!.RequestHandle(new(-unit.HealthAttribute!.Current, null, null, null));
    }
}
