namespace Blastrix;

/// <summary>In the holiday season, some of the ore that the player blasts free has an ornament for the tree behind it.</summary>
public class State_HolidayFinds : MonoStateComponent
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _oreCollected = new();
    /// <summary>For each piece of ore. A tree takes about half an hour of digging.</summary>
    [Authored] float _chance = 0.025f;
    [Authored] SceneObject[] _ornaments = [];
    /// <summary>Replaces an ornament with this chance, unless the player has a star or has already hung up today's.</summary>
    [Authored] SceneObject _star;
    [Authored] float _starChance = 0.15f;
    [Authored] ItemKeyProvider _starKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_oreCollected, OnOreCollected);
    }

    void OnOreCollected(EventArgs args, TerrainSpawnedItemCollectArgs ore)
    {
        // Draws no random numbers in the rest of the year.
        if (!HolidaySeason.IsOn || Chance.Value >= _chance * ore.Count) return;
        var find = Chance.Value < _starChance && IsStarNeeded ? _star : _ornaments[Chance.Range(0, _ornaments.Length)];
        var actor = Objects.Clone(find, ore.Position with { Z = 0 }, Quaternion.Identity).GetComponent<Actor>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
    }

    bool IsStarNeeded => _starKey.GetCountInDefaultInventory() == 0
        && GlobalDataSets.GetDataSet<DS_XmasEventGlobalPersistent>() is var tree && (tree.IsFromAnotherDay || !tree.StarCollected.Value);
}
