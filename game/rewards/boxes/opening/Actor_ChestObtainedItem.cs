namespace Blastrix;

/// <summary>Displays an item from a box. It is hidden until the box's animation releases it.</summary>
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
