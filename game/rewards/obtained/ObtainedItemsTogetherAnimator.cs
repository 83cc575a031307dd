namespace Blastrix;

/// <summary>
/// Shows the items of the reward summary one after another with an animation. It plays once each time it is enabled, when the first item is
/// added.
/// </summary>
public class ObtainedItemsTogetherAnimator : Component
{
    [Authored] AnimationPlayer _animPlayerComponent;
    [Authored] AnimationClip _animationClip;
    [Authored] float _itemScaleDuration = 0.5f;
    [Authored] float _itemScaleStartTime = 0.2f;
    /// <summary>The time between the starts of the first and the last item.</summary>
    [Authored] float _scaleWindow = 0.2f;
    [Authored] Ease _itemScaleEase = Ease.OutBack;
    /// <summary>The global group to which the summary's item displays are added.</summary>
    [Authored] GenericKey _runningSummaryActorsKey;
    [Authored] Transform _container;
    readonly List<Transform> _children = [];
    UniqueActorListDataSet _runningSummaryActors = null!;
    bool _isPlayed;

    protected override void WhenEnabled()
    {
        _runningSummaryActors = ActorUtility.GetOrCreateActorGroupList(_runningSummaryActorsKey.ID);
        foreach (var actor in _runningSummaryActors.MainList) actor.transform.LocalScale = Vector3.Zero;
        _container.sceneObject.SetActive(false);
        _animPlayerComponent.enabled = _isPlayed = false;
        _runningSummaryActors.onAdded += OnRunningSummaryActorsAdded;
        _runningSummaryActors.onRemoved += OnRunningSummaryActorsRemoved;
    }

    protected override void WhenDisabled()
    {
        _runningSummaryActors.onAdded -= OnRunningSummaryActorsAdded;
        _runningSummaryActors.onRemoved -= OnRunningSummaryActorsRemoved;
        _children.Clear();
        _animPlayerComponent.enabled = false;
    }

    void OnRunningSummaryActorsAdded(UniqueActorListDataSet group, IActor item)
    {
        item.transform.LocalScale = Vector3.Zero;
        _children.Add(item.transform);
        if (!_isPlayed) PlayAnimation();
    }

    void OnRunningSummaryActorsRemoved(UniqueActorListDataSet group, IActor item) => _children.Remove(item.transform);

    void PlayAnimation()
    {
        _animPlayerComponent.enabled = _isPlayed = true;
        _container.sceneObject.SetActive(true);
        _animPlayerComponent.Play(_animationClip);
        StartRoutine(ScaleRoutine());
    }

    IEnumerator ScaleRoutine()
    {
        yield return Wait.Frame;
        yield return Wait.Seconds(_itemScaleStartTime);
        var interval = Wait.Seconds(_scaleWindow / Math.Max(1, _children.Count - 1));
        for (var i = 0; i < _children.Count; i++)
        {
            _children[i].ScaleTo(1, _itemScaleDuration).Eased(_itemScaleEase);
            yield return interval;
        }
    }
}
