namespace Blastrix;

/// <summary>Shows a collectable while its item is locked, so that a prize which was left behind is still there later.</summary>
public class State_OfferItemWhileLocked : MonoStateComponent
{
    [Authored] Actor_CollectableItem _collectable;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_collectable.GivenCountPack.ItemKey.GetDataSet<DS_LockedItem>().IsUnlocked) return;
        _collectable.sceneObject.SetActive(true);
        _collectable.InitializeIfNot();
        _collectable.BeginIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _collectable.StopIfNot();
        _collectable.sceneObject.SetActive(false);
    }
}
