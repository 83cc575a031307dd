namespace Blastrix;

/// <summary>The model of a box in a panel.</summary>
public interface ChestDisplayService
{
    /// <summary>Opens the box. If it is already open, it releases its next item.</summary>
    void OpenChest();
    /// <summary>Like <see cref="OpenChest"/>, but without the timeline of the first opening.</summary>
    void OpenChestImmediate();
    void CloseChest();
    void EnableShadows(bool enable);
    bool IsOpened { get; }
    /// <summary>Raised at the time of the animation when an item should appear.</summary>
    event Action? OnObtainedItemReadyToSpawn;
}

public class AS_ChestDisplay : ActorMonoService<ChestDisplayService>, ChestDisplayService
{
    [Authored] Animator _animator;
    [Authored] ParticleSystem _firstOpenParticle, _reOpenParticle;
    [Authored] TimelineDirector _firstTimeOpen;
    [Authored] Image[] _shadows = [];
    /// <summary>The sprites that are also used by the panel for rewards during a run.</summary>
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

    // The animator's clips call these three methods.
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
