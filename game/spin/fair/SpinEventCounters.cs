/*
 * Counts tickets on the fair's machine and lists the prizes won there. The machine's counter runs
 * one endless routine that steps the shown number toward CurrentTarget; inventory changes and
 * ticket flights only move that target or reset the start. The prize list takes a pooled row for
 * each new kind of item, sets its item key and then begins it, as the row reads the key while it
 * begins. Counter and rows register as fly targets under their item key. A last small component
 * shows a part of the HUD by the flag for being at the fair.
 */
namespace Blastrix;

/// <summary>The ticket counter of the fair's machine. It counts in single steps, with two labels that take turns.</summary>
public class Actor_SpinMachineCountDisplay : Actor, IBasicItemDisplay
{
    const float SoundPause = 0.15f, MovePause = 0.1f;
    static readonly int _isIncrementing = Animator.IdOf("IsIncrementing"), _play = Animator.IdOf("Play");

    /// <summary>
    /// One of the two is active, apart from the time of collecting, when both are off. Step relies
    /// on this: it flips both, which swaps them.
    /// </summary>
    [Authored] SpinMachineTextDisplay _countDisplay1, _countDisplay2;
    /// <summary>Replaces the count while the machine pays.</summary>
    [Authored] SpinMachineTextDisplay _collectingDisplay;
    /// <summary>Seconds for a step, by the number of missing steps.</summary>
    [Authored] AnimationCurve _countDifferenceDurationCurve = new();
    [Authored] List<Animator> _incrementingAnimators = [], _onIncrementedAnimators = [];
    [Authored] AudioClip _ticketIncrementSound;
    ItemKeyProvider _currentItemKey = null!;
    IInventory _inventory = null!;
    DS_Spin _spin = null!;
    /// <summary>
    /// _currentCount is the number on show. _playSoundCount is how many further steps up may tick;
    /// a flight from 4 to 7 sets it to 3.
    /// </summary>
    int _currentCount, _playSoundCount;
    bool _isAnimatorValueTrue, _waitingForAnimation;
    float _lastSoundPlayTime, _lastAnimatorPlayTime;
    Routine? _animation;

    public Animator? Animator => null;
    public IInventory Inventory => _inventory;
    public Transform MovementTarget => transform;
    public int CurrentTarget { get; set; }

    public bool IsAnimatorValueTrue
    {
        get => _isAnimatorValueTrue;
        set
        {
            if (_isAnimatorValueTrue == value) return;
            _isAnimatorValueTrue = value;
            foreach (var animator in _incrementingAnimators) animator.SetBool(_isIncrementing, value);
        }
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _currentItemKey = GetDataSet<IVar<ItemKeyProvider>>().Value;
        _spin = GlobalDataSets.GetDataSet<DS_Spin>();
        (_countDisplay1.IsActive, _countDisplay2.IsActive, _collectingDisplay.IsActive) = (true, false, false);
        _currentCount = CurrentTarget = _inventory.GetItemCount(_currentItemKey);
        _countDisplay1.SetText($"{_currentCount}");
        StartRoutine(ContinuousSpinTextRoutine());
        _inventory.RegisterItemChange(_currentItemKey.Key, OnItemChanged);
        BrixGameStateEventProvider.OnRebased += RegisterItemFly;
        BrixGameStateEventProvider.OnPreRelease += UnRegisterItemFly;
        RegisterItemFly();
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _inventory.UnregisterItemChange(_currentItemKey.Key, OnItemChanged);
        BrixGameStateEventProvider.OnRebased -= RegisterItemFly;
        BrixGameStateEventProvider.OnPreRelease -= UnRegisterItemFly;
        UnRegisterItemFly();
        // A delay that StopAllRoutines cuts off leaves _waitingForAnimation true. Without this
        // reset, the routine of the next begin would keep the animators on.
        IsAnimatorValueTrue = _waitingForAnimation = false;
    }

    public void SetItemCountAnimated(ItemKeyProvider itemKey, int startCount, int endCount, float duration, float delay)
    {
        if (itemKey != _currentItemKey) return; // the coins that tickets are made of fly here, too
        StopRoutine(_animation);
        _animation = StartRoutine(Animate(startCount, endCount, delay));
    }

    public void FlyingItemReached() { }

    /// <summary>
    /// Holds the display at start until the delay is over, then sets the target and leaves the
    /// counting to the endless routine. With start 4, end 7 and one ticket spent in the meantime,
    /// the inventory holds 6, so it counts from 4 to 6.
    /// </summary>
    IEnumerator Animate(int start, int end, float delay)
    {
        _currentCount = CurrentTarget = start;
        _countDisplay1.SetText($"{start}");
        _countDisplay2.SetText($"{start}");
        // Count and target are equal during the delay, so without the flag the routine would
        // switch the animators off.
        _waitingForAnimation = IsAnimatorValueTrue = true;
        if (start < end) _playSoundCount = end - start;
        yield return Wait.Seconds(delay);
        _waitingForAnimation = false;
        // A ticket can be spent while its icon still flies.
        (_currentCount, CurrentTarget) = (start, Math.Min(end, _inventory.GetItemCount(_currentItemKey)));
    }

    // The tickets of a run arrive with their icons.
    void OnItemChanged(string itemKey, int oldCount, int newCount)
    {
        // While the player is released or in the pre-base, the target stays put and Animate moves
        // it later. Otherwise, as when a spin takes a ticket, the count follows the inventory.
        if (!BrixGameStateProvider.PlayerInPreBase && !BrixGameStateProvider.IsPlayerReleased) CurrentTarget = newCount;
    }

    void RegisterItemFly()
    {
        UnRegisterItemFly();
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets))
            targets.RegisterFlyTargetAsDisplay(_currentItemKey.Key, this);
    }

    void UnRegisterItemFly()
    {
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets))
            targets.RemoveFlyTargetAsDisplay(_currentItemKey.Key, this);
    }

    /// <summary>
    /// Steps until count and target agree, and only then looks after the animators and the
    /// collecting label, which therefore wait for a running count. The target may change between
    /// two steps, as Step measures the difference afresh.
    /// </summary>
    IEnumerator ContinuousSpinTextRoutine()
    {
        while (true)
        {
            while (_currentCount != CurrentTarget)
            {
                var seconds = Step();
                for (var passed = 0f; passed < seconds; passed += Clock.Delta) yield return Wait.Frame;
            }
            if (!_waitingForAnimation && _spin is { IsSpinning: false, IsCollecting: false }) IsAnimatorValueTrue = false;
            ShowCollecting(_spin.IsCollecting);
            yield return Wait.Frame;
        }
    }

    /// <summary>Counts one up or down, and returns how long that takes.</summary>
    float Step()
    {
        IsAnimatorValueTrue = true;
        // During collecting both labels are off; flipping both would then light both.
        if (!_countDisplay1.IsActive && !_countDisplay2.IsActive) _countDisplay1.IsActive = true;
        var difference = CurrentTarget - _currentCount;
        // Read anew for each step, so the pace changes as the gap closes: from 5 to 8 the curve is
        // asked for 3, then 2, then 1.
        var seconds = _countDifferenceDurationCurve.Evaluate(Math.Abs(difference));
        foreach (var display in (ReadOnlySpan<SpinMachineTextDisplay>)[_countDisplay1, _countDisplay2])
        {
            display.FadeAnimationDuration = seconds * 0.5f;
            display.IsActive = !display.IsActive;
        }
        // Moves by one in either direction. Only the label that has just come on gets the new
        // number; the one that goes off keeps the old.
        _currentCount += Math.Sign(difference);
        (_countDisplay2.IsActive ? _countDisplay2 : _countDisplay1).SetText($"{_currentCount}");
        PlaySound(difference);
        PlayAnimators(difference);
        return seconds;
    }

    void ShowCollecting(bool isCollecting)
    {
        if (isCollecting)
        {
            _countDisplay1.IsActive = _countDisplay2.IsActive = false;
            _countDisplay1.SetText($"{_currentCount}");
            _countDisplay2.SetText($"{_currentCount}");
        }
        else if (!_countDisplay1.IsActive && !_countDisplay2.IsActive) _countDisplay1.IsActive = true;
        _collectingDisplay.IsActive = isCollecting;
    }

    // The more is missing, the louder and lower it ticks.
    void PlaySound(int increment)
    {
        if (increment < 1 || _playSoundCount < 1) return;
        // Taken off even if the pause below swallows the sound: it counts steps, not sounds. At 0,
        // further steps up are silent until the next flight.
        _playSoundCount--;
        if (Clock.Now - _lastSoundPlayTime < SoundPause) return;
        _lastSoundPlayTime = Clock.Now;
        // Capped at 10 missing steps. One missing step gives 0.23 and 0.8 in the call below, five
        // give 0.35 and 0.6, ten or more give 0.5 and 0.35.
        var share = Math.Min(increment, 10) / 10f;
        PlaySoundExtension.Play(_ticketIncrementSound, 0.2f + 0.3f * share, 0, 0.85f - 0.5f * share);
    }

    void PlayAnimators(int increment)
    {
        if (increment < 1 || Clock.Now - _lastAnimatorPlayTime <= MovePause) return;
        _lastAnimatorPlayTime = Clock.Now;
        foreach (var animator in _onIncrementedAnimators) animator.SetTrigger(_play);
    }
}

/// <summary>A list of what the player has won, with the newest prize first.</summary>
public class Actor_SpinCollectedItemsContainer : Actor
{
    const float SecondsToFlight = 1;

    [Authored] DSGetter<IInventory> _spinInventory = new();
    [Authored] DSGetter<IGOPool> _pool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] SceneObject _blueprint;
    [Authored] Transform _spawnPoint;
    readonly List<IActor> _instances = [];

    protected override void OnBegin()
    {
        base.OnBegin();
        _pool.GetDataSet(UserActor);
        var inventory = _spinInventory.GetDataSet(UserActor)!;
        foreach (var (key, count) in inventory.Dictionary)
            if (count > 0 && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(key, out var item)) SpawnInstance(item);
        inventory.onItemAdded += OnItemAdded;
        inventory.onRemoveAll += StopInstances;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _spinInventory.Required.onItemAdded -= OnItemAdded;
        _spinInventory.Required.onRemoveAll -= StopInstances;
        StopInstances();
    }

    void StopInstances()
    {
        foreach (var display in _instances)
            if (display.IsAlive()) display.StopIfNot();
        _instances.Clear();
    }

    void OnItemAdded(string itemKey, int addedCount)
    {
        // The inventory already includes the addition. Adding 2 to 3 gives 5 - 2 = 3, so the item
        // has its row and nothing is spawned; a first addition of 3 gives 3 - 3 = 0 and needs a
        // new row.
        if (_spinInventory.Required.GetItemCount(itemKey) - addedCount >= 1
            || !HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var item)) return;
        // Its icons are still on the reels.
        SpawnInstance(item).GetComponent<IBasicItemDisplay>()?.SetItemCountAnimated(item, 0, addedCount, 0, SecondsToFlight);
    }

    /// <summary>
    /// The item must be set before BeginIfNot, because the row reads it there for its count, its
    /// icon and its fly target. The sibling index 0 puts the new row before the older ones.
    /// </summary>
    SceneObject SpawnInstance(ItemKeyProvider item)
    {
        var instance = _pool.Required.Retrieve(_blueprint)!;
        var display = instance.GetComponent<IActor>()!;
        display.InitializeIfNot();
        display.UserActor = UserActor;
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        var place = instance.transform;
        place.SetParent(_spawnPoint);
        place.SiblingIndex = 0;
        (place.LocalPosition, place.LocalRotation, place.LocalScale) = (default, Quaternion.Identity, default);
        place.ScaleTo(1, 0.3f).Eased(Ease.OutBack);
        display.BeginIfNot();
        _instances.Add(display);
        return instance;
    }
}

/// <summary>One item of that list. Won items fly to it.</summary>
public class Actor_SpinContainerCollectedItemDisplay : Actor, IBasicItemDisplay
{
    [Authored] DSGetter<IInventory> _inventory = new();
    [Authored] List<Image> _icons = [];
    [Authored] Label[] _texts = [];
    [Authored] ParticleSystem? _particleSystem;
    [Authored] Animator? _animator;
    IVar<ItemKeyProvider> _itemKey = null!;
    IconRequester_Images? _iconRequester;
    Routine? _counting;
    int _shown;

    public Animator? Animator => _animator;
    public IInventory Inventory => _inventory.Required;
    public Transform MovementTarget => transform;

    int Count => Inventory.GetItemCount(_itemKey.Value);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Only the holder is fetched here; the list sets its value after the initialization and
        // before each begin.
        _itemKey = GetDataSet<IVar<ItemKeyProvider>>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _inventory.GetDataSet(this);
        Show(Count);
        _iconRequester?.Release();
        _iconRequester = new("Default", Count, _icons);
        _iconRequester.Request(_itemKey.Value);
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets))
            targets.RegisterFlyTargetAsDisplay(_itemKey.Value.Key, this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        // This must be the key used in OnBegin, so the item may not change while the row runs.
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) targets.RemoveFlyTargetAsDisplay(_itemKey.Value.Key, this);
        _iconRequester?.Release();
        _iconRequester = null;
    }

    public void SetItemCountAnimated(ItemKeyProvider itemKey, int startCount, int endCount, float duration, float delay)
    {
        // The three prizes of a win have a flight each, but are counted together: continue from the number that is shown.
        StopRoutine(_counting);
        // Starts from the lower number: with 2 on show and a flight from 4 to 6, it runs from 2 to
        // 6 instead of jumping to 4. The last callback writes the inventory's count, not endCount.
        _counting = StartRoutine(RunningNumber.Run(Math.Min(_shown, startCount), endCount, duration, delay, Show, () => Show(Count)));
    }

    public void FlyingItemReached() => _particleSystem?.Play();

    void Show(int count)
    {
        _shown = count;
        _texts.Write(new ItemKeyProviderCountPack(_itemKey.Value, count).ShownCount().FormatNumber(isShort: true, decimalPlaces: 1));
    }
}

/// <summary>Shows a part of the run's HUD at the fair only.</summary>
public class ActiveAtFair : Component
{
    [Authored] SceneObject _part;

    /// <summary>
    /// Read once per enabling. State_SpinIntro sets the flag on entering and clears it on exit, so
    /// a change shows only when this component is enabled again.
    /// </summary>
    protected override void WhenEnabled() => _part.SetActive(DS_SpinEventGlobal.GlobalSingle.IsPlayerOnSpinMap);
}
