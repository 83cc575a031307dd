namespace Blastrix;

/// <summary>The page of the developer options that opens the capture scenes. Each has a save of its own, and Escape leads back.</summary>
public class CapturePage : Component
{
    [DebugOperation, DebugGroup("Bomb test")] public void TestEveryBomb() => App.Restart("BombTest");
}
