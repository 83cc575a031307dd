namespace Blastrix;

/// <summary>An actor that runs while it is enabled.</summary>
public abstract class SelfStartingActor : Actor
{
    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        InitializeIfNot();
        BeginIfNot();
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        StopIfNot();
    }
}
