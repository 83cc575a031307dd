/*
 * Keeps an actor's faction and answers which factions are its enemies. A member mirrors its
 * current faction's ID as an actor tag, on initialization and again on each change. The enemy
 * definition turns its authored list into a lookup table on initialization, so a query made
 * earlier finds no enemies. A caller joins the two by passing a member to the definition, and the
 * manifests install each on an actor.
 */
namespace Norvane;

/// <summary>The faction of an actor, which is also one of its tags.</summary>
[Toolkit]
public class DS_FactionMember : DataSet
{
    [Authored] GenericKey? _currentFaction;

    /// <summary>
    /// Passes the context, the old faction and the new one, after the field and tags have changed.
    /// </summary>
    public event Action<IDataSetContext?, GenericKey?, GenericKey?>? onCurrentFactionChanged;

    public GenericKey? CurrentFaction
    {
        get => _currentFaction;
        set
        {
            var old = _currentFaction;
            _currentFaction = value;
            if (old == value) return;
            // Clearing the faction only removes the old tag, but still raises the event.
            if (old.IsAlive() && Actor is { } actor && actor.ContainsTag(old.ID)) actor.RemoveTag(old.ID);
            if (value.IsAlive()) Actor?.AddTag(value.ID);
            onCurrentFactionChanged?.Invoke(Context, old, value);
        }
    }

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        // The authored value bypasses the setter, so its tag is added here, without an event.
        if (_currentFaction.IsAlive()) Actor?.AddTag(_currentFaction.ID);
    }
}

/// <summary>Defines which factions are enemies.</summary>
[Toolkit]
public class DS_FactionEnemyDefinition : DataSet
{
    public struct FactionEnemySetup()
    {
        public GenericKey Faction;
        public KeySet EnemyFactions = new();
    }

    [Authored] List<FactionEnemySetup> _enemySetups = [];
    /// <summary>
    /// Hostility is one-way: if A lists B, B needs its own entry to have A as an enemy.
    /// </summary>
    readonly Dictionary<string, KeySet> _factionEnemyDictionary = [];

    /// <summary>Returns the IDs of the enemy factions; empty if the member has no faction or no enemies.</summary>
    public KeySet GetEnemyFactionSet(DS_FactionMember member) =>
        member.CurrentFaction.IsAlive() && _factionEnemyDictionary.TryGetValue(member.CurrentFaction.ID, out var enemies) ? enemies : new();

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        foreach (var setup in _enemySetups)
        {
            setup.EnemyFactions.InitializeIfNot();
            if (!_factionEnemyDictionary.TryAdd(setup.Faction.ID, setup.EnemyFactions))
                Log.Error($"{context.name} lists the enemies of {setup.Faction.ID} twice. The first entry is used.");
        }
    }
}

[Toolkit]
public class MNF_FactionMember : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_FactionMember> _factionMember = new();

    public override void OnInstallManifestData(IActor? actor) => _factionMember.InstallField(actor);
}

[Toolkit]
public class MNF_FactionEnemyDefinition : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_FactionEnemyDefinition> _enemyDefinition = new();

    public override void OnInstallManifestData(IActor? actor) => _enemyDefinition.InstallField(actor);
}
