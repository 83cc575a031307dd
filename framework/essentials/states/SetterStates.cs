namespace Norvane;

// Each of these sets one value on entry. Those that finish at once are suitable for sequences.

/// <summary>Activates or deactivates an object, and can restore it on exit.</summary>
public class OnEnterSetActiveSceneObject : MonoStateComponent
{
    [Authored] SceneObject _sceneObject;
    [Authored] bool _isActive;
    /// <summary>Takes precedence over the opposite value, if both are set.</summary>
    [Authored] bool _onExitReturnDefaultValue;
    [Authored] bool _onExitReturnOppositeValue;
    [Authored] bool _finishAfter;
    bool _defaultValue;

    protected override void OnEnter()
    {
        base.OnEnter();
        _defaultValue = _sceneObject.ActiveSelf;
        _sceneObject.SetActive(_isActive);
        if (_finishAfter) FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExitReturnDefaultValue) _sceneObject.SetActive(_defaultValue);
        else if (_onExitReturnOppositeValue) _sceneObject.SetActive(!_isActive);
    }
}

/// <summary>Activates or deactivates an object permanently.</summary>
[Toolkit]
public class OnEnterSetActiveSceneObjectVariable : MonoStateComponent
{
    [Authored] SceneObject _sceneObject;
    [Authored] bool _isActive;

    protected override void OnEnter()
    {
        base.OnEnter();
        _sceneObject.SetActive(_isActive);
        FinishIfNot();
    }
}

[Toolkit]
public class OnEnterSetEnableCollider : MonoStateComponent
{
    [Authored] Collider _collider;
    [Authored] bool _isActive;
    [Authored] bool _onExitReturnDefaultValue;
    [Authored] bool _finishAfter;
    bool _defaultValue;

    protected override void OnEnter()
    {
        base.OnEnter();
        _defaultValue = _collider.enabled;
        _collider.enabled = _isActive;
        if (_finishAfter) FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExitReturnDefaultValue) _collider.enabled = _defaultValue;
    }
}

public class OnEnterPlayAudioState : MonoStateComponent
{
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip? _clip;

    protected override void OnEnter()
    {
        base.OnEnter();
        _audioSource.Clip = _clip;
        _audioSource.Play();
        FinishIfNot();
    }
}

[Toolkit]
public class OnEnterSetTriggerAnimatorState : MonoStateComponent
{
    [Authored] Animator _animator;
    [Authored] string _trigger = "";

    protected override void OnEnter()
    {
        base.OnEnter();
        _animator.SetTrigger(_trigger);
        FinishIfNot();
    }
}

/// <summary>Changes the look of UI images. Values that are not marked stay as they are.</summary>
public class OnEnterSetValuesImageList : MonoStateComponent
{
    [Authored] List<Image> _images = [];
    [Authored] ChangeableArgument<Color> _color;
    [Authored] ChangeableArgument<Sprite> _sprite;
    /// <summary>Applied after the colour, so it overrides the colour's own alpha.</summary>
    [Authored] ChangeableArgument<float> _alpha;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var image in _images)
        {
            image.Color = _color.Get(image.Color);
            if (_sprite.CanChange) image.Sprite = _sprite.Value;
            image.Alpha = _alpha.Get(image.Alpha);
        }
    }
}

/// <summary>Sets an animator's bool parameter on entry, on exit, or both. A variable can control it in between.</summary>
[Toolkit]
public class State_SetAnimatorBool : MonoStateComponent
{
    [Authored] Animator _animator;
    [Authored] string _propertyName = "";
    [Authored] bool _getBoolFromData;
    [Authored] DSVarGetter<bool> _boolData = new();
    /// <summary>If true, changes of the variable are passed to the animator while the state runs.</summary>
    [Authored] bool _registerValueChange;
    [Authored] bool _oppositeOnValueChange;
    [Authored] bool _boolValue;
    [Authored] bool _onEnter;
    [Authored] bool _oppositeOnEnter;
    [Authored] bool _onExit;
    [Authored] bool _oppositeOnExit;
    int _propertyNameHash;

    bool FollowsVariable => _registerValueChange && _getBoolFromData;

    protected override void OnFirstEnable()
    {
        base.OnFirstEnable();
        _propertyNameHash = Animator.IdOf(_propertyName);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_getBoolFromData) _boolData.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_onEnter) Set(_oppositeOnEnter);
        if (FollowsVariable) _boolData.onValueChanged += OnValueChanged;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_onExit) Set(_oppositeOnExit);
        if (FollowsVariable) _boolData.onValueChanged -= OnValueChanged;
    }

    void OnValueChanged(IDataSetContext? context, bool old, bool value) => Set(_oppositeOnValueChange);

    void Set(bool opposite) => _animator.SetBool(_propertyNameHash, (_getBoolFromData ? _boolData.Value : _boolValue) != opposite);
}
