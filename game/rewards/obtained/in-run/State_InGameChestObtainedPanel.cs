namespace Blastrix;

/// <summary>Presents a chest that was broken open during a run: the player opens it, sees what comes out and claims it.</summary>
public class State_InGameChestObtainedPanel : InRunPresenterState
{
    const int MinItemsForMoreLights = 4;
    const float DisplayScale = 0.9f;
    static readonly Wait _openingSeconds = Wait.Seconds(1), _revealingSeconds = Wait.Seconds(3), _closeDelay = Wait.Seconds(0.2f);
    static readonly Wait _idleSoundDelay = Wait.Seconds(0.7f), _openingSoundDelay = Wait.Seconds(0.1f), _betweenPops = Wait.Seconds(0.2f);

    [Authored] List<InGameObtainedItem> _chestItemsUI = [];
    /// <summary>Holds the slots.</summary>
    [Authored] RectTransform _container;
    /// <summary>Has the flags "isOpen" and "isFinished".</summary>
    [Authored] Animator _chestAnimator;
    [Authored] Button _openButton, _claimButton;
    [Authored] Image _chestClosed, _chestOpened;
    [Authored] SceneObject _chestLights5, _chestLights3;
    [Authored] AudioSource _source;
    [Authored]
    AudioClip _chestOpenButtonSound, _chestPanelOpenSound, _chestOpeningSound, _prizePopSound, _chestIdleLoopSound;
    [Authored] float _prizePopSoundDelay = 3.5f;

    Routine? _idleSound;
    int _shownCount;

    protected override int Priority => ObtainedRequestPriorities.InGameChestObtainedPanel;

    /// <summary>The next presenter shows what does not fit into the slots.</summary>
    protected override int CountToTake(ItemObtainShowRequest request) => BoxOf(request) is null ? 0 : _chestItemsUI.Count;

    protected override IEnumerator Present(ItemKeyProviderCountPack[] packs, DS_ItemBox? box)
    {
        _shownCount = packs.Length;
        _idleSound = StartRoutine(ChestPanelOpenSounds());
        _claimButton.sceneObject.SetActive(false);
        _openButton.sceneObject.SetActive(true);
        _chestAnimator.SetBool("isOpen", false);
        _chestAnimator.SetBool("isFinished", false);
        _chestLights5.SetActive(packs.Length >= MinItemsForMoreLights);
        _chestLights3.SetActive(packs.Length < MinItemsForMoreLights);
        BorrowPictures(box!);

        foreach (var slot in _chestItemsUI) slot.Deactivate();
        _container.sceneObject.SetActive(true);
        foreach (var (pack, slot) in packs.Zip(_chestItemsUI))
        {
            slot.Activate(pack.ItemKey, pack.Count);
            slot.SetVisible(false); // until the animation shows it
            PopUp(pack, slot.SpawnPoint, DisplayScale);
        }
        _openButton.Clicked += OnOpenChestClicked;
        yield break;
    }

    protected override void Clear()
    {
        base.Clear();
        _openButton.Clicked -= OnOpenChestClicked;
        _claimButton.Clicked -= OnClaimButtonClicked;
        if (_source.IsAlive()) _source.Stop();
    }

    void BorrowPictures(DS_ItemBox box)
    {
        if (SpawnChest(box) is not { sceneObject: var chest }) return;
        if (chest.GetComponent<AS_ChestDisplay>() is { } display)
        {
            if (display.OpenedChestImage is { } opened) _chestOpened.Sprite = opened.Sprite;
            if (display.ClosedChestImage is { } closed) _chestClosed.Sprite = closed.Sprite;
        }
        chest.SetActive(false);
    }

    IEnumerator ChestPanelOpenSounds()
    {
        _source.PlayOneShot(_chestPanelOpenSound);
        yield return _idleSoundDelay;
        _source.Clip = _chestIdleLoopSound;
        _source.Play();
    }

    void OnOpenChestClicked()
    {
        _openButton.Clicked -= OnOpenChestClicked;
        StartRoutine(AfterClicked());
        StartRoutine(ChestOpenButtonClickedSounds());
    }

    IEnumerator AfterClicked()
    {
        _openButton.sceneObject.SetActive(false);
        _chestAnimator.SetBool("isOpen", true);
        yield return _openingSeconds;
        _chestAnimator.SetBool("isFinished", true);
        yield return _revealingSeconds;
        _claimButton.Clicked += OnClaimButtonClicked;
        _claimButton.sceneObject.SetActive(true);
        _claimButton.IsInteractable = true;
    }

    IEnumerator ChestOpenButtonClickedSounds()
    {
        // After a quick click, the loop would otherwise start in the middle of the opening.
        StopRoutine(_idleSound);
        _source.Stop();
        _source.PlayOneShot(_chestOpenButtonSound);
        yield return _openingSoundDelay;
        _source.PlayOneShot(_chestOpeningSound);
        yield return Wait.Seconds(_prizePopSoundDelay);
        for (var pops = (_shownCount + 1) / 2; pops > 0; pops--)
        {
            _source.PlayOneShot(_prizePopSound);
            yield return _betweenPops;
        }
    }

    void OnClaimButtonClicked()
    {
        _claimButton.IsInteractable = false;
        StartRoutine(Close());
    }

    IEnumerator Close()
    {
        yield return _closeDelay;
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}

/// <summary>A slot of the chest's panel.</summary>
public class InGameObtainedItem : Component
{
    [Authored] SceneObject _cardIconObject;
    [Authored] Label _givenItemCount;
    [Authored] CanvasGroup _canvasGroup;
    [Authored] Transform _spawnPoint;

    public Transform SpawnPoint => _spawnPoint;

    public void Activate(ItemKeyProvider itemKey, int givenCount)
    {
        sceneObject.SetActive(true);
        _givenItemCount.Text = ((long)givenCount).FormatNumber();
        _cardIconObject.SetActive(DS_PlayerLogic.GlobalSingle.BombUpgradeCardList.KeyDictionary.ContainsKey(itemKey.Key));
    }

    public void SetVisible(bool visible) => _canvasGroup.Alpha = visible ? 1 : 0;

    public void Deactivate()
    {
        SetVisible(false);
        sceneObject.SetActive(false);
    }
}
