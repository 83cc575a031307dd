namespace Norvane;

// Each sets one thing of the engine when it is entered. Those that finish at once pass a sequence on.

/// <summary>Switches an object on or off, and perhaps back when it is left.</summary>
public class OnEnterSetActiveSceneObject : MonoStateComponent
{
    [Authored] SceneObject _sceneObject;
    [Authored] bool _isActive;
    /// <summary>Goes before the opposite, if both are ticked.</summary>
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

/// <summary>Switches an object on or off for good.</summary>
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

/// <summary>Gives pictures of the UI another look. What is not ticked stays as it is.</summary>
public class OnEnterSetValuesImageList : MonoStateComponent
{
    [Authored] List<Image> _images = [];
    [Authored] ChangeableArgument<Color> _color;
    [Authored] ChangeableArgument<Sprite> _sprite;
    /// <summary>Comes after the colour, and so counts before the colour's own.</summary>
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

/// <summary>Writes a flag of an animator when it is entered, left, or both; a variable can lead it in between.</summary>
public class State_SetAnimatorBool : MonoStateComponent
{
    [Authored] Animator _animator;
    [Authored] string _propertyName = "";
    [Authored] bool _getBoolFromData;
    [Authored] DSVarGetter<bool> _boolData = new();
    /// <summary>Whether changes of the variable reach the animator while the state runs.</summary>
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
