namespace Blastrix;

/// <summary>
/// One change of skin. The requester raises the event with it and then calls <see cref="StartChanging"/>. A listener that animates the
/// change sets <see cref="IsChanging"/> during the event, and resets it when the new skin should appear.
/// </summary>
public class ChangeBlastrixRequest
{
    public IActor? TargetedActor;
    public ItemKeyProvider RequestedSkinKey;
    bool _isChanging;

    public event Action<ChangeBlastrixRequest, bool>? onIsChangingChanged;
    public event Action<ChangeBlastrixRequest>? onStartChanging;

    public bool IsChangingStarted { get; private set; }

    public bool IsChanging
    {
        get => _isChanging;
        set
        {
            if (_isChanging == value) return;
            _isChanging = value;
            onIsChangingChanged?.Invoke(this, value);
        }
    }

    public void StartChanging()
    {
        if (IsChangingStarted) return;
        IsChangingStarted = true;
        onStartChanging?.Invoke(this);
    }
}
