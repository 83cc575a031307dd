namespace Blastrix;

/// <summary>The display of an item in a box. It stays hidden until the box's animation throws it out.</summary>
public class Actor_ChestObtainedItem : CoreActor
{
    [Authored] DSGetter<DS_ChestObtainedPanel> _chestObtainedPanel = new();
    [Authored] Animator _animator;
    [Authored] Transform _container;
    ChestDisplayService? _chest;

    protected override void OnBegin()
    {
        base.OnBegin();
        _container.sceneObject.SetActive(false);
        _chest = _chestObtainedPanel.GetDataSet(this)!.ChestInstance!.GetService<ChestDisplayService>();
        _chest.OnObtainedItemReadyToSpawn += Move;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _chest?.OnObtainedItemReadyToSpawn -= Move;
    }

    void Move()
    {
        _animator.SetTrigger("Open");
        _container.sceneObject.SetActive(true);
    }
}
