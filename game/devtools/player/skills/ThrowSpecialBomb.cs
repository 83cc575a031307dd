namespace Blastrix;

/// <summary>Selects a special bomb where there is a lot of ore, and records the result of each throw.</summary>
sealed class ThrowSpecialBomb : Skill
{
    const int Reach = 3, MinCellsWithOre = 5, MaxThrows = 3, MinFreeCargo = 10;
    const float Pause = 20, TimeToGather = 1.5f, RegretPerDepth = 0.5f;
    /// <summary>Special bombs also dig where the Power is too weak. A hole that leads there would be a trap in later runs.</summary>
    const float MinGroundBelow = 12, MinGroundNearCore = 5;

    float _nextTime;

    /// <summary>Not while the unit has a borrowed gun.</summary>
    public override bool IsDue => PlayerStatus.IsInRun && Clock.RealNow > _nextTime && IsSelected(Bag[0]) && Choice is not null
        && PlayerStatus.FreeCargo >= MinFreeCargo && IsHighAboveTheLine && Player.Mine.CellsWithOreAround(Cell, Reach) >= MinCellsWithOre
        && Hands.CanPush("Inventory");

    bool IsHighAboveTheLine =>
        PlayerStatus.Depth + (Player.Mine.IsNearCore ? MinGroundNearCore : MinGroundBelow) < PlayerStatus.TooWeakDepth;
    static Vector2Int Cell => MineMemory.CellOf(PlayerStatus.Position);

    static List<ItemKeyProvider> Bag => [.. PlayerStatus.Unit.SelectedBombKeys];

    ItemKeyProvider? Choice =>
        Bag.Skip(1).Where(bomb => bomb.GetCountInDefaultInventory() > 0 && Player.Memory.WorthOf(bomb) > 1).MaxBy(Player.Memory.WorthOf);

    public override async Task Act()
    {
        _nextTime = Clock.RealNow + Pause;
        var bomb = Choice!;
        await Select(bomb);
        for (var count = 0; count < MaxThrows && IsSelected(bomb) && IsHighAboveTheLine
            && Player.Mine.CellsWithOreAround(Cell, Reach) > 1; count++)
        {
            var (pieces, stock, depth) = (PlayerStatus.PiecesCarried, bomb.GetCountInDefaultInventory(), PlayerStatus.Depth);
            Vector2Int[] aims = [new(0, -Reach), new(-Reach, 0), new(Reach, 0)];
            await Player.Legs.Blast(Cell + aims.MaxBy(aim => Player.Mine.CoinsAround(Cell + aim, Reach)));
            Hands.Steer(Vector2.Zero);
            await Hands.Wait(TimeToGather);
            if (!PlayerStatus.IsInRun) return;
            // If it has fallen far down, it has left the ore above behind.
            var regret = (int)(RegretPerDepth * Math.Max(0, PlayerStatus.Depth - depth));
            if (bomb.GetCountInDefaultInventory() < stock)
                Player.Memory.NoteThrow(bomb, Math.Max(0, PlayerStatus.PiecesCarried - pieces - regret));
            Player.Mine.Look();
        }
        if (IsSelected(bomb)) await Select(Bag[0]);
    }

    static bool IsSelected(ItemKeyProvider bomb) => PlayerStatus.IsInRun && PlayerStatus.Unit.SelectedBombKey == bomb;

    async Task Select(ItemKeyProvider bomb)
    {
        if (!await Hands.Push("Inventory")) return;
        await Hands.Wait(1);
        // The bombs of the second and third row only have keys while Shift or Control is held.
        Key[] rows = Hands.Uses == PlayerDevices.Mouse ? [Key.None] : [Key.None, Key.LeftShift, Key.LeftControl];
        foreach (var row in rows)
        {
            if (row != Key.None) Devices.Set(row, true);
            await Hands.Wait(0.1f);
            if (CardOf(bomb) is { } card && (Hands.Uses == PlayerDevices.Mouse || card.Key != Key.None)) await Hands.Push(card);
            if (row != Key.None) Devices.Set(row, false);
        }
        await Hands.WaitUntil(() => Hands.CanPush("GoHome"), 2);
    }

    static Button? CardOf(ItemKeyProvider bomb) => Button.Enabled.FirstOrDefault(button =>
        button.name.StartsWith("BombCard") && button.GetComponent<IActor>()!.GetVariable<ItemKeyProvider>().Value == bomb);
}
