namespace Blastrix;

/// <summary>Play script commands for all features. Commands of a single feature belong in its own folder.</summary>
static class GamePlayCommands
{
    [PlayCommand("give")]
    static void Give(ItemKeyProvider item, int count = 1) => item.AddToDefaultInventory(count);

    [PlayCommand("own")]
    static void Own(ItemKeyProvider item, int count) => item.SetToDefaultInventory(count);

    /// <summary>Sets the lowest Power level that gives at least this amount of Power.</summary>
    [PlayCommand("power")]
    static void SetPower(float power)
    {
        var item = DS_BlastrixAttributes.GlobalSingle.GetAttribute(BlastrixAttributeType.Power)!;
        var (values, lastLevel) = (item.GetDataSet<DS_NumericAttributeItem>(), item.GetDataSet<UpgradeAbleItemDataset>().MaxUpgradeLevel);
        var level = 0;
        while (level < lastLevel && values.GetAttributeValue(level) < power) level++;
        item.SetToDefaultInventory(level);
    }

    /// <summary>Sets how many runs the player has made.</summary>
    [PlayCommand("runs")]
    static void SetRuns(int count)
    {
        var progress = GlobalDataSets.GetDataSet<IProgressionDataSet>();
        (progress.CurrentLevelIndex, progress.CurrentLevelCount) = (count, count + 1);
    }

    [PlayCommand("haul")]
    static void AddToHaul(ItemKeyProvider ore, int count = 1) =>
        GlobalDataSets.GetDataSet<IInventory>("CollectedItems").AddItem(ore.Key, count, false);

    [PlayCommand("state")]
    static bool IsInState(BlastrixGameState state) => BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()
        && BrixGameStateProvider.GameState == state;

    /// <summary>Moves the unit and digs a hollow around it, because solid rock would push it out.</summary>
    [PlayCommand("put")]
    internal static IEnumerator PutUnit(float x, float y, float hollowRadius = 1)
    {
        const int FramesToWakeGround = 60, FramesToCut = 30;
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() ?? throw new FormatException("there is no unit yet.");
        var place = new Vector3(x, y, unit.MovementTransform.Position.Z);
        for (var frame = 0; frame < FramesToWakeGround + FramesToCut; frame++)
        {
            if (frame == FramesToWakeGround && hollowRadius > 0)
            {
                EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
                    new(place, hollowRadius, 0, Color.White, 0, null, 0, isUrgent: true, deformTerrainOnly: true));
                FindCommands.EmptyHollow(place.XY(), hollowRadius);
            }
            unit.MovementTransform.Position = place;
            unit.GetComponent<Body>()!.Velocity = default;
            yield return null;
        }
    }

    /// <summary>Loads a panel and opens it.</summary>
    [PlayCommand("show")]
    static void Show(GenericKey panel) => new PanelHold(panel).Show(panel);

    /// <summary>Raises the event globally and, unless it must be global, on the unit too.</summary>
    [PlayCommand("raise")]
    static void Raise(EventKey key, string? value = null)
    {
        if (key.IsAsyncEvent || key.Arg2Type != "" || key.ReturnType != "") throw new FormatException("only plain events can be raised.");
        var unit = key.MustBeGlobal ? null : BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull();
        switch (key.Arg1Type.ToLowerInvariant(), value)
        {
            case ("", null):
                EventRegistry.Raise(key.ID);
                if (unit is not null) EventRegistry.Raise(unit, key.ID);
                break;
            case ("int", not null): RaiseWith(int.Parse(value)); break;
            case ("float", not null): RaiseWith(float.Parse(value)); break;
            case ("bool", not null): RaiseWith(bool.Parse(value)); break;
            case ("string", not null): RaiseWith(value); break;
            case ("itemkeyprovider", not null):
                RaiseWith(Assets.Find<ItemKeyProvider>(value) ?? throw new FormatException($"there is no item {value}."));
                break;
            default:
                throw new FormatException($"its argument is {(key.Arg1Type == "" ? "none" : key.Arg1Type)}; a script can pass int, float, bool, string and an item.");
        }

        void RaiseWith<T>(T argument)
        {
            EventRegistry<T>.Raise(key.ID, argument);
            if (unit is not null) EventRegistry<T>.Raise(unit, key.ID, argument);
        }
    }

    /// <summary>Prints the memory used by the managed heap, the textures, the program files and the whole process, in bytes.</summary>
    [PlayCommand("memory")]
    static void PrintMemory()
    {
        // Read these first: the collection below would lower them.
        var (files, process) = (ProcessMemory.FileBytes, Environment.WorkingSet);
        Console.WriteLine($"Memory: {GC.GetTotalMemory(forceFullCollection: true)} {ProcessMemory.TextureBytes} {files} {process}");
    }
}
