namespace Blastrix;

/// <summary>Play script commands for skins.</summary>
static class SkinPlayCommands
{
    static IBlastrixAttributeProvider Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();

    /// <summary>Selects a skin as the unit panel does, even a locked one.</summary>
    [PlayCommand("skin")]
    static void Wear(ItemKeyProvider skin) => GlobalDataSets.GetDataSet<IVar<string>>().Value = skin.Key;

    [PlayCommand("hurt")]
    static void Hurt(float damage) =>
        Unit.HealthAttributeHandler!.RequestHandle(new(-damage, null, null, BRIXPlayerHelper_Blastrix.BlastrixActor));

    /// <summary>Takes all of the unit's health, even while a cut-scene protects it from others.</summary>
    [PlayCommand("wreck")]
    static void Wreck() => Unit.HealthAttributeHandler!.RequestHandle(new(-Unit.HealthAttribute!.Current, null, null, null));
}
