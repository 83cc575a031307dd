namespace Blastrix;

/// <summary>Play commands for skins.</summary>
static class SkinPlayCommands
{
    /// <summary>Puts the skin on as the unit panel would, whether or not it is unlocked.</summary>
    [PlayCommand("skin")]
    static void Wear(ItemKeyProvider skin) => GlobalDataSets.GetDataSet<IVar<string>>().Value = skin.Key;
}
