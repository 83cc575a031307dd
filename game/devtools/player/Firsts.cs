namespace Blastrix;

/// <summary>Notices what the player meets for the first time: a creature, a bomb, an ore, a kind of ground or a talk with the robot.</summary>
public sealed class Firsts
{
    const float Interval = 0.5f;

    /// <summary>The near view.</summary>
    static readonly Vector2 view = new(13, 8);
    static readonly int rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    readonly HashSet<string> known = [];
    readonly List<Collider> colliders = [];
    float lastLook;

    /// <summary>Returns false if the player has met it before.</summary>
    public bool Add(string name) => known.Add(name);

    /// <summary>Returns what has come since the last look.</summary>
    public List<string> Look()
    {
        if (Math.Abs(Clock.RealNow - lastLook) < Interval) return [];
        lastLook = Clock.RealNow;
        return [.. Creatures.Concat(Bombs).Concat(Ores).Concat(Grounds).Concat(Talks).Where(Add)];
    }

    static IEnumerable<string> Creatures =>
        from enemy in FightEnemies.Enemies
        let way = Vector2.Abs(FightEnemies.WayTo(enemy))
        where way.X < view.X / 2 && way.Y < view.Y / 2
        select enemy.ActorID;

    static IEnumerable<string> Bombs => PlayerStatus.UnlockedSpecialBombs.Select(bomb => bomb.name);

    static IEnumerable<string> Ores => GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().CollectedMines.Keys;

    IEnumerable<string> Grounds
    {
        get
        {
            Physics.OverlapBox(PlayerStatus.Position, view, 0, rock, colliders);
            return colliders.Select(collider => collider.GetComponentInParent<IActor>()?.TryGetDataSet<DS_Destructible>()?.ItemKeyProvider)
                .OfType<GroundKind>().Select(kind => kind.Stratum);
        }
    }

    /// <summary>A talk is known by its first line.</summary>
    static IEnumerable<string> Talks =>
        DS_DialogueSystem.GlobalSingle.ActiveDialogueRequest?.DialogueSequence is [var line, ..] ? [$"\"{line.DialogueText}\""] : [];
}
