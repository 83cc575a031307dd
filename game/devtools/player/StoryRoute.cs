namespace Blastrix;

/// <summary>A place that is the next goal of the story, and the condition for having completed it.</summary>
public sealed record StoryStop(string Name, string MapName, Vector2 Position, Func<bool> IsDone)
{
    public ItemKeyProvider Map => Assets.Find<ItemKeyProvider>(MapName)!;
}

/// <summary>The story's goals, as the robot and the missions describe them to the player.</summary>
public static class StoryRoute
{
    public const string Socket = "Socket", Fuel = "Fuel", LavaGate = "PassLavaGate";
    const string Quarry = "FirstMap";

    static readonly Vector2 _greatDoor = new(0.5f, -389.5f), _bossCave = new(0, -785), _lavaGate = new(0, -839.5f),
        _rocket = new(3, -365.5f);

    /// <summary>The story continues without these, so a player that has dug past them does not turn back.</summary>
    public static readonly StoryStop[] Prologue =
    [
        new("MiniMap", Quarry, new(4.2f, -15.5f), () => Item("MiniMapAbility").GetDataSet<DS_LockedItem>().IsUnlocked),
        Mission("RescueRobot", Quarry, new(-8, -24.5f)),
        Mission("FindSonar", Quarry, DS_StoryFlowGlobal.SonarFoundPosition),
    ];

    public static readonly StoryStop[] Stops =
    [
        Section("EnergyCellStory", Quarry, _greatDoor),
        Mission("FindEnergyCell", "Dozidirer", new(0, -385.7f)),
        Mission("BringEnergyCell", Quarry, _greatDoor),
        new(Socket, Quarry, new(-3.8f, -389.5f), () => !Places.Awake<Actor_BasePlanetEnergyCellGateControl>().Exists(IsWaitingForCell)),
        Section("RazivodStory", Quarry, _bossCave),
        Mission("FindWings", "Dozidirer", new(0, -655.7f)),
        Mission("DefeatRazivod", Quarry, _bossCave),
        Section("RocketStory", Quarry, _lavaGate),
        Mission("FindRocket", "Beach", _rocket),
        new(Fuel, "Beach", _rocket, () => RocketProgress.HasEnoughFuel || RocketProgress.IsLaunched),
        Mission("LaunchRocket", "Beach", _rocket),
        Mission("FindLavaSkin", "Moon", new(0, -230.7f)),
        Mission(LavaGate, Quarry, _lavaGate),
        Mission("ReachCore", Quarry, new(0, -1013.5f)),
    ];

    /// <summary>The position at which the unit can pass the lava gate; null while it is closed, or on another map.</summary>
    public static Vector2? OpenGate =>
        DS_MapLoad.GlobalSingle.ActiveMap?.name == Quarry && Missions.IsMissionCompleted(Item(LavaGate)) ? _lavaGate : null;

    static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();

    static StoryStop Mission(string name, string map, Vector2 position) =>
        new(name, map, position, () => Missions.IsMissionCompleted(Item(name)));
    static StoryStop Section(string name, string map, Vector2 position) =>
        new(name, map, position, () => Missions.IsMissionSectionUnlocked(Item(name)));
    static ItemKeyProvider Item(string name) => Assets.Find<ItemKeyProvider>(name)!;

    static bool IsWaitingForCell(Actor gate) => gate.IsRunning && !gate.GetDataSet<DS_EnergyCellGate>().PluggedEnergyCell.ActiveSelf;
}
