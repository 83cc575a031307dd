namespace Blastrix;

/// <summary>Base class for states that play the actor's sound when something happens.</summary>
public abstract class PlaySoundOnSignalState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundDataset = new();
    BrixSoundDataSet _sounds = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _sounds = _soundDataset.Required;
    }

    protected void Play(bool isVolumeDependOnDistance = false, float delay = 0) =>
        _sounds.PlayRandom(1, isVolumeDependOnDistance, false, delay);
}

[Toolkit]
public class PlaySoundOnButtonClickState : EnButtonOwnerBaseState
{
    [Authored] DSGetter<BrixSoundDataSet> _soundDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _soundDataset.GetDataSet(Actor);
    }

    protected override void OnButtonClicked() => _soundDataset.Required.PlayRandom(1, isVolumeDependOnDistance: false);
}

[Toolkit]
public class PlaySoundOnEventState : PlaySoundOnSignalState
{
    [Authored] EventField _event = new();
    [Authored] bool _isVolumeDependOnDistance;
    [Authored] float _delay;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_event, OnEvent);
    }

    void OnEvent(EventArgs args) => Play(_isVolumeDependOnDistance, _delay);
}

/// <summary>For an event with an argument.</summary>
public abstract class PlaySoundOnTellingEventState<T> : PlaySoundOnSignalState
{
    [Authored] EventField<T> _event = new();
    [Authored] bool _isVolumeDependOnDistance;
    [Authored] float _delay;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_event, OnEvent);
    }

    void OnEvent(EventArgs args, T carried) => Play(_isVolumeDependOnDistance, _delay);
}

[Toolkit]
public class PlaySoundOnExplosionState : PlaySoundOnTellingEventState<ExplosionSignalArgs>;

public class PlaySoundOnIActorEventState : PlaySoundOnTellingEventState<IActor>;

/// <summary>Plays when the player's count of an item changes.</summary>
public class PlaySoundOnItemCountChanged : PlaySoundOnSignalState
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    [Authored] bool _useCustomKey;
    [Authored] ItemKeyProvider? _customKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_useCustomKey) _itemKeyDataset.Get(Actor);
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
        UntilExit(() => DefaultPlayerInventory.onItemChanged -= OnItemChanged);
    }

    void OnItemChanged(string itemKey, int count)
    {
        if ((_useCustomKey ? _customKey : _itemKeyDataset.Value).OrNull()?.Key == itemKey) Play();
    }
}

/// <summary>Base class for states that play one of their own clips or the actor's sound.</summary>
public abstract class PlayOwnSoundState : MonoStateComponent
{
    [Authored] EventField<PlaySoundArgs> _event = new();
    [Authored] DSGetter<BrixSoundDataSet> _soundDataset = new();
    [Authored] bool _useDataset;
    [Authored] AudioClipData[] _audioClips = [];
    [Authored] float _delay;
    [Authored] bool _bypassReverbZones;
    [Authored] bool _isVolumeDependOnDistance = true;
    [Authored] bool _follow;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_useDataset) _soundDataset.GetDataSet(Actor);
    }

    public void PlayMain()
    {
        Send();
        FinishIfNot();
    }

    void Send()
    {
        if (_useDataset)
        {
            _soundDataset.Required.PlayRandom(1, _isVolumeDependOnDistance, _follow, _delay);
            return;
        }
        if (_audioClips.Length == 0) return;
        var picked = _audioClips[Chance.Range(0, _audioClips.Length)];
        _event.Raise(Actor,
            picked.RequestBy(Actor, 1, _isVolumeDependOnDistance, _follow, _delay, _bypassReverbZones && !_isVolumeDependOnDistance));
    }
}

/// <summary>Plays on entry or on exit.</summary>
public class SimplePlaySoundState : PlayOwnSoundState
{
    [Authored] bool _playOnEnter;
    [Authored] bool _playOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_playOnEnter) PlayMain();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_playOnExit) PlayMain();
    }
}

/// <summary>Plays at a certain moment of the actor's animation.</summary>
[Toolkit]
public class State_PlaySoundOnMoment : PlayOwnSoundState
{
    [Authored, Resolved] DSGetter<IAnimationDataSet> _animationDataset = new();
    [Authored] string _momentID = "";
    AnimPlayMoment? _moment;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_animationDataset.Data is IAnimationMomentHolder holder && holder.MomentDictionary.TryGetValue(_momentID, out _moment))
            _moment.onMomentPassed += OnMoment;
    }

    protected override void OnExit()
    {
        base.OnExit();
        Forget();
    }

    void OnMoment(AnimPlayMoment moment)
    {
        Forget();
        PlayMain();
    }

    void Forget()
    {
        if (_moment is null) return;
        _moment.onMomentPassed -= OnMoment;
        _moment = null;
    }
}
