namespace Blastrix;

/// <summary>
/// Opens each optional feature of the base once per stay, and takes everything that is free there.
/// </summary>
sealed class UseExtras : Skill
{
    /// <param name="Entry">The button at the base.</param>
    /// <param name="Panel">What it opens.</param>
    /// <param name="Actions">The buttons to press there as long as they can be pressed, the most urgent one first.</param>
    record Extra(string Entry, string Panel, params string[] Actions);

    /// <summary>A panel needs this time to open, to show a prize, or to become idle.</summary>
    const float LongestAnimation = 5;
    internal const float LongestClip = 40;

    static readonly Extra[] _extras =
    [
        new("PassButton/Pass", "SeasonPassPanel", "Due/Claim"),
        new("SpinMachine/Look", "SpinPanel", "Able/Spin", "Able/FreeSpin"),
        new("PrizePotButton", "ChallengePanel", "Collect"),
        new("MailboxEntry/Mailbox", "MailboxPanel", "Over/Claim", "New/Title"),
        new("HolidayTree/Look", "HolidayTree"),
        new("EventsButton", "EventsPanel", "Now/Free"),
    ];

    readonly Queue<Extra> _ahead = [];
    PlayerRound? _visited;

    public override bool IsDue => Player.UsesExtras && (OpenPanel is not null || IsInMenu && (_visited != Round || _ahead.Count > 0));

    static string CloseOf(Extra extra) => $"{extra.Panel}/Close";
    Extra? OpenPanel => _extras.FirstOrDefault(extra => Hands.CanPush(CloseOf(extra)));

    public override async Task Act()
    {
        if (OpenPanel is { } extra) await Use(extra);
        else if (_visited != Round)
        {
            _visited = Round;
            foreach (var each in _extras) _ahead.Enqueue(each);
        }
        else if (_ahead.Dequeue() is var next && Hands.CanPush(next.Entry) && await Hands.Push(next.Entry))
        {
            // The challenge asks first whether the player wants to take part.
            if (await Hands.WaitUntil(() => Hands.CanPush(CloseOf(next)) || Hands.CanPush("ChallengeJoinPanel/Join"), LongestAnimation)
                && Hands.CanPush("ChallengeJoinPanel/Join")) await Hands.Push("ChallengeJoinPanel/Join");
            await Hands.Wait(1);
        }
    }

    async Task Use(Extra extra)
    {
        foreach (var action in extra.Actions)
            if (await Hands.Push($"{extra.Panel}/{action}", patience: 1))
            {
                Round.Claimed.Add(extra.Panel);
                await Hands.Wait(1);
                if (action == "Able/FreeSpin") await Hands.WaitUntil(() => Hands.CanPush(CloseOf(extra)), LongestClip);
                return;
            }
        await Hands.Push(CloseOf(extra), LongestAnimation);
        await Hands.Wait(0.5f);
    }
}

/// <summary>Triples the coins of a won event with a clip.</summary>
sealed class TriplePrize : Skill
{
    PlayerRound? _tripled;

    public override bool IsDue => Player.UsesExtras && _tripled != Round && Hands.CanPush("Triple");

    public override async Task Act()
    {
        _tripled = Round;
        await Hands.Push("Triple");
        await Hands.WaitUntil(() => !PlayerStatus.HasUnit || Hands.CanPush("Next"), UseExtras.LongestClip);
    }
}

/// <summary>
/// Plays an event like somebody who doesn't think much: takes the first answer, digs down, or shoots at the closest rival.
/// </summary>
sealed class PlayEvent : Skill
{
    static readonly string[] _answers = ["Entrance/Start", "Choice/First", "Drop"];

    /// <summary>Null unless this is a gun fight.</summary>
    static Vector2? WayToRival => DS_MapLoad.GlobalSingle.ActiveMapItem?.SceneAssetName != "GunFight" ? null
        : ActorUtility.GetGlobalList("Rivals")?.Where(rival => !State_GunFightDeaths.IsDead(rival)).Select(FightEnemies.WayTo)
            .OrderBy(way => way.Length()).Select(way => (Vector2?)way).FirstOrDefault();

    public override bool IsDue => Player.UsesExtras && PlayerStatus.HasUnit
        && DS_MapLoad.GlobalSingle.ActiveMapItem?.MapType == MapType.EventMap;

    public override async Task Act()
    {
        if (_answers.FirstOrDefault(Hands.CanPush) is { } answer) await Hands.Push(answer);
        else if (PlayerStatus.IsInRun)
        {
            Hands.Steer(WayToRival ?? new(0.3f * MathF.Sin(Clock.Now), -1));
            await Hands.Tap(Key.Space);
            await Hands.Wait(0.6f);
        }
        else await Hands.Wait(0.2f);
    }
}
