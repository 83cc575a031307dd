namespace Blastrix;

/// <summary>Leads from a scene for developers back to the game.</summary>
public class ReturnToGameButton : Component
{
    protected override void WhenCreated() => GetComponent<Button>()!.Clicked += () => App.Restart();
}
