global using static Blastrix.Tests.Items;
using Engine;

namespace Blastrix.Tests;

/// <summary>Finds items by name, for all tests.</summary>
static class Items
{
    public static ItemKeyProvider Item(string name) => Assets.Find<ItemKeyProvider>(name)!;

    /// <summary>How many of them the player has.</summary>
    public static int Count(string item) => Item(item).GetCountInDefaultInventory();
}
