namespace Norvane;

/// <summary>
/// Marks a saved data set that belongs to this computer, such as graphics settings. All other saved values are synced with the player's
/// account.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class LocalSaveAttribute : Attribute;

static class LocalSaves
{
    static readonly Lazy<HashSet<string>> _types = new(static () =>
        [.. SaveTypes.Assemblies.SelectMany(SaveTypes.TypesOf).Where(static type => type.IsDefined(typeof(LocalSaveAttribute), false))
            .Select(static type => type.ToString())]);

    public static bool Includes(SavedEntry entry) => _types.Value.Contains(entry.Type);
}
