/*
 * Writes the found depth of the actor's ore to its labels once the behaviour is ready. A
 * FoundDepth of 3 is shown as 60m.
 */
namespace Blastrix;

/// <summary>Shows the depth at which an ore is found.</summary>
public class ACM_MineResourceFoundDepthText : ActorBehaviour
{
    const int MetresPerStep = 20;

    [Authored] Label[] _texts = [];

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var ore = Actor.GetVariable<ItemKeyProvider>().Value.GetDataSet<DS_MineResourceItem>();
        foreach (var text in _texts) text.Text = $"{ore.FoundDepth * MetresPerStep}m";
    }
}
