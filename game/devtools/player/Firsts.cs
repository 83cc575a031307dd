namespace Blastrix;

/// <summary>Detects the first creature, bomb, ability, ore, place, ground or conversation of each kind.</summary>
public sealed class Firsts
{
    const float Interval = 0.5f;

    /// <summary>The size of the near camera's view.</summary>
    static readonly Vector2 _view = new(13, 8);
    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    readonly HashSet<string> _known = [];
    readonly List<Collider> _colliders = [];
    float _lastLook;

    /// <summary>Returns false if it is already known.</summary>
    public bool Add(string name) => _known.Add(name);

    /// <summary>Returns what is new since the last call.</summary>
    public List<string> Look()
    {
        if (Math.Abs(Clock.RealNow - _lastLook) < Interval) return [];
        _lastLook = Clock.RealNow;
        return [.. Creatures.Concat(Equipment).Concat(Ores).Concat(Places).Concat(Grounds).Concat(Talks).Where(Add)];
    }

    static IEnumerable<string> Creatures =>
        from enemy in FightEnemies.Enemies
        let way = Vector2.Abs(FightEnemies.WayTo(enemy))
        where way.X < _view.X / 2 && way.Y < _view.Y / 2
        select KindOf(enemy.ActorID);

    static IEnumerable<string> Equipment => Assets.Find<ItemRepresentationList>("Abilities")!.OwnItems()
        .Where(ability => ability.GetDataSet<DS_LockedItem>().IsUnlocked).Concat(PlayerStatus.UnlockedSpecialBombs)
        .Select(item => item.name);

    /// <summary>Places with a minimap icon, once they have been on screen. The goal of a mission only has a marker.</summary>
    static IEnumerable<string> Places =>
        from place in Objects.FindAll<ACM_MiniMapContent>()
        where place is { Actor.IsRunning: true, IsDiscovered: true, MiniMapContentName: { } name }
            && !name.EndsWith("Goal", StringComparison.Ordinal)
        select KindOf(place.MiniMapContentName!);

    static IEnumerable<string> Ores => GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().CollectedMines.Keys;

    IEnumerable<string> Grounds
    {
        get
        {
            Physics.OverlapBox(PlayerStatus.Position, _view, 0, _rock, _colliders);
            return _colliders.Select(collider => collider.GetComponentInParent<IActor>()?.TryGetDataSet<DS_Destructible>()?.ItemKeyProvider)
                .OfType<GroundKind>().Select(kind => kind.Stratum);
        }
    }

    /// <summary>A conversation is identified by its first line.</summary>
    static IEnumerable<string> Talks =>
        from talk in DS_DialogueSystem.GlobalSingle.Remarks.Append(DS_DialogueSystem.GlobalSingle.ActiveDialogueRequest)
        where talk is { DialogueSequence.Length: > 0 }
        select $"\"{talk.DialogueSequence[0].DialogueText}\"";

    /// <summary>Removes the number that distinguishes objects of one kind.</summary>
    static string KindOf(string name) => name.Replace("(Clone)", "").TrimEnd("0123456789".ToCharArray());
}
