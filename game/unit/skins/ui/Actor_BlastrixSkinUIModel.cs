/*
 * Lets panels pose a skin's UI model, play its idle animation and switch its images through one
 * interface. Initialization stores the model's data set in _model, which the pose, animation and
 * image members forward to, so it has to run before them. Enabling the object hides the shotgun
 * and the destroy images and begins the actor; disabling it stops the actor.
 */
namespace Blastrix;

/// <summary>Controls the model of a skin in a panel.</summary>
public interface IBlastrixSkinUIModelController : IBindableData
{
    bool IsFixRequired { get; set; }
    Transform Transform { get; }
    void PlayIdleAnimation();
    void ActivateShotguns(bool isActive);
    void ActivateDestroyImages(bool isActive);
    void EnableDropShadow(bool isEnabled);
}

/// <summary>The root of a skin's UI model. It runs while its object is active.</summary>
public class Actor_BlastrixSkinUIModel : Actor, IBlastrixSkinUIModelController
{
    [Authored] bool _autoPlayIdle;
    DS_BlastrixSkinUIModel _model = null!;

    /// <summary>
    /// Assigning the same value again still has an effect: the data set poses its parts anew and
    /// rescales the particles from the model's present width.
    /// </summary>
    public bool IsFixRequired { get => _model.IsFixRequired; set => _model.IsFixRequired = value; }
    public Transform Transform => transform;

    protected override void OnAwake()
    {
        base.OnAwake();
        // WhenEnabled uses _model at once, so it must be set by then.
        InitializeIfNot();
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _model = GetDataSet<DS_BlastrixSkinUIModel>();
        SetDataSet<IBlastrixSkinUIModelController>(this);
        SetDataSet(new UsableActorDataSet());
        SetDataSet(new RelationDataSet());
    }

    protected override void WhenEnabled()
    {
        ActivateShotguns(false);
        ActivateDestroyImages(false);
        BeginIfNot();
        if (_autoPlayIdle) PlayIdleAnimation();
    }

    protected override void WhenDisabled() => StopIfNot();

    public void PlayIdleAnimation() => GetComponent<AnimationPlayer>()!.Play(_model.IdleAnimation);
    public void ActivateShotguns(bool isActive) => _model.RevengeShotgun.SetActive(isActive);
    public void ActivateDestroyImages(bool isActive) => _model.DestroyImages?.SetActive(isActive);
    public void EnableDropShadow(bool isEnabled) => _model.DropShadowImage?.SetActive(isEnabled);
}
