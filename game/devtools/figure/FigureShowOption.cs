namespace Blastrix;

/// <summary>Opens the training ground from the developer options.</summary>
public class FigureShowOption : Component
{
    [DebugOperation, DebugGroup("Scenes")] public void WalkOnTheTrainingGround() => App.Restart("FigureShow");
}
