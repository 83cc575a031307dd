namespace Blastrix;

/// <summary>A type of box in the discard panel, with the number of copies to discard.</summary>
public class ItemBoxDiscardDisplay : Component
{
    const float PopDuration = 0.5f;

    /// <summary>The parent for the model. Needs a <see cref="CanvasGroup"/>.</summary>
    [Authored] RectTransform _spawnPoint;
    [Authored] SceneObject _discardEffect;
    [Authored] Label _countText;
    [Authored] SceneObject _xIcon, _countContainer;
    [Authored] float _onExplodeUpwardMoveDistance = 50;
    [Authored] float _onExplodeDuration = 0.5f;
    [Authored] AnimationCurve _scaleOverTimeCurve = new();

    ItemKeyProvider _itemKeyProvider = null!;
    Actor? _instance;
    CanvasGroup _spawnPointCanvasGroup = null!;
    float _spawnPointInitialScale;
    Vector2 _spawnPointInitialPosition;
    int _discardedCount;

    protected override void WhenCreated()
    {
        (_spawnPointInitialScale, _spawnPointInitialPosition) = (_spawnPoint.LocalScale.X, _spawnPoint.AnchoredPosition);
        _spawnPointCanvasGroup = _spawnPoint.GetComponent<CanvasGroup>()!;
    }

    protected override void WhenDisabled() => DestroyModel();

    public void Configure(ItemKeyProvider itemKeyProvider)
    {
        _itemKeyProvider = itemKeyProvider;
        _discardedCount = DS_ItemBoxGlobalPersistent.GlobalSingle.GetItemBoxDiscardCount(itemKeyProvider);
        _countText.Text = "x" + _discardedCount;
        _discardEffect.SetActive(false);

        StopAllRoutines();
        DestroyModel();
        ShowFade(0, _spawnPointInitialScale);
        _instance = ItemActors.Create(itemKeyProvider.GetDataSet<DS_ItemBox>().ChestDisplayBlueprint!, _spawnPoint, null, itemKeyProvider);
        _instance.BeginIfNot();
    }

    public void SettleState()
    {
        PopIn(_xIcon, PopDuration);
        PopIn(_countContainer, PopDuration);
    }

    public void DiscardItem()
    {
        // The count was calculated when the boxes were received. Some may have been opened since, or the limit may have been removed.
        var count = Math.Min(_discardedCount, DefaultPlayerInventory.Data.CountAboveStackLimit(_itemKeyProvider));
        if (count > 0) DefaultPlayerInventory.RemoveItem(_itemKeyProvider, count, saveImmediately: true);
        DS_ItemBoxGlobalPersistent.GlobalSingle.RemoveTimedItemBoxToDiscard(_itemKeyProvider);

        _discardEffect.SetActive(true);
        _xIcon.SetActive(false);
        _countContainer.SetActive(false);
        if (_instance.IsAlive()) StartRoutine(FadeOut(_instance));
    }

    internal static void PopIn(SceneObject part, float seconds)
    {
        part.SetActive(true);
        part.transform.LocalScale = Vector3.Zero;
        part.transform.ScaleTo(1, seconds).Eased(Ease.OutBack);
    }

    IEnumerator FadeOut(Actor model)
    {
        model.GetService<ChestDisplayService>().EnableShadows(false);
        for (var elapsed = 0f; elapsed < _onExplodeDuration; elapsed += Clock.Delta)
        {
            var share = elapsed / _onExplodeDuration;
            ShowFade(MathF.Sin(share * MathF.PI / 2), _scaleOverTimeCurve.Evaluate(share) * _spawnPointInitialScale);
            yield return Wait.Frame;
        }
        DestroyModel();
    }

    void ShowFade(float fade, float scale)
    {
        _spawnPointCanvasGroup.Alpha = 1 - fade;
        _spawnPoint.AnchoredPosition = _spawnPointInitialPosition + new Vector2(0, fade * _onExplodeUpwardMoveDistance);
        _spawnPoint.LocalScale = new(scale);
    }

    void DestroyModel()
    {
        if (_instance.IsAlive()) _instance.sceneObject.Destroy();
        _instance = null;
    }
}
