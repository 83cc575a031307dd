namespace Norvane;

/// <summary>
/// Marks a saved data set that belongs to the computer and not to the player, such as what the computer can draw. All other saved values
/// follow the player with the save.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LocalSaveAttribute : Attribute;

static class LocalSaves
{
    static readonly Lazy<HashSet<string>> _types = new(static () =>
        [.. SaveTypes.Assemblies.SelectMany(SaveTypes.TypesOf).Where(static type => type.IsDefined(typeof(LocalSaveAttribute), false)).Select(static type => type.ToString())]);

    public static bool Includes(SavedEntry entry) => _types.Value.Contains(entry.Type);
}
