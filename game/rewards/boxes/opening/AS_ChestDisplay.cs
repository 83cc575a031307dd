namespace Blastrix;

/// <summary>The model of a box in a panel.</summary>
public interface ChestDisplayService
{
    /// <summary>Bursts the box open, or makes an open one throw out its next item.</summary>
    void OpenChest();
    /// <summary>The same without the timeline of the first opening.</summary>
    void OpenChestImmediate();
    void CloseChest();
    void EnableShadows(bool enable);
    bool IsOpened { get; }
    /// <summary>Raised at the moment of the animation when an item should come out.</summary>
    event Action? OnObtainedItemReadyToSpawn;
}

public class AS_ChestDisplay : ActorMonoService<ChestDisplayService>, ChestDisplayService
{
    [Authored] Animator _animator;
    [Authored] ParticleSystem _firstOpenParticle, _reOpenParticle;
    [Authored] TimelineDirector _firstTimeOpen;
    [Authored] Image[] _shadows = [];
    /// <summary>The panel of a run borrows their sprites.</summary>
    public Image? OpenedChestImage, ClosedChestImage;

    public event Action? OnObtainedItemReadyToSpawn;

    public bool IsOpened { get; private set; }
    protected override ChestDisplayService Service => this;

    public override void OnServiceBegin() { }
    public override void OnServiceStop() => IsOpened = false;

    public void OpenChest()
    {
        if (!IsOpened) _firstTimeOpen.Play();
        OpenChestImmediate();
    }

    public void OpenChestImmediate() => Animate("Play", isOpened: true);
    public void CloseChest() => Animate("Close", isOpened: false);

    public void EnableShadows(bool enable)
    {
        foreach (var shadow in _shadows) shadow.enabled = enable;
    }

    // The animator's clips call these three.
    public void PlayFirstParticle() => _firstOpenParticle.Play();
    public void PlayReOpenParticle() => _reOpenParticle.Play();
    public void OnObtainedItemReadyToSpawnEvent() => OnObtainedItemReadyToSpawn?.Invoke();

    void Animate(string trigger, bool isOpened)
    {
        IsOpened = isOpened;
        _animator.SetTrigger(trigger);
        _firstOpenParticle.Stop();
        _reOpenParticle.Stop();
    }
}
