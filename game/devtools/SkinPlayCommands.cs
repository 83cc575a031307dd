namespace Blastrix;

/// <summary>Play commands for skins.</summary>
static class SkinPlayCommands
{
    static IBlastrixAttributeProvider Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();

    /// <summary>Puts the skin on as the unit panel would, whether or not it is unlocked.</summary>
    [PlayCommand("skin")]
    static void Wear(ItemKeyProvider skin) => GlobalDataSets.GetDataSet<IVar<string>>().Value = skin.Key;

    [PlayCommand("hurt")]
    static void Hurt(float damage) => Unit.HealthAttributeHandler!.RequestHandle(new(-damage, null, null, null));

    /// <summary>Takes all of the unit's health.</summary>
    [PlayCommand("wreck")]
    static void Wreck() => Hurt(Unit.HealthAttribute!.Current);
}
