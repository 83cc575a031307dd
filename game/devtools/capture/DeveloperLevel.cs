namespace Blastrix;

/// <summary>Begins a run on a map for developers as soon as the game has started.</summary>
public class DeveloperLevel : Component
{
    [Authored] ItemKeyProvider _map;

    protected override void WhenCreated() => StaticUpdater.StartStaticRoutine(MapPlayCommands.BeginRunOn(_map));
}

/// <summary>In a scene for developers, Escape leads back to the game, unless it closes a panel.</summary>
public class ReturnToGameKey : Component
{
    protected override void WhenTicked()
    {
        if (Keyboard.WasPressed(Key.Escape) && !Clock.IsSuspended) App.Restart();
    }
}
