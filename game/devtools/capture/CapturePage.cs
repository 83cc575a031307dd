using Blastrix.VideoAd;

namespace Blastrix;

/// <summary>The page of the developer options that opens the capture scenes. Each has a save of its own, and Escape leads back.</summary>
public class CapturePage : Component
{
    [DebugOperation, DebugGroup("Studio")]
    public StudioSequence Sequence { get => VideoAdControlState.Chosen ?? StudioSequence.Ad29; set => VideoAdControlState.Chosen = value; }

    [DebugOperation] public bool ShowHand { get => VideoAdControlState.HasHand; set => VideoAdControlState.HasHand = value; }
    [DebugOperation] public void OpenStudio() => App.Restart("Studio");

    [DebugOperation, DebugGroup("Bomb test")] public void TestEveryBomb() => App.Restart("BombTest");
}
