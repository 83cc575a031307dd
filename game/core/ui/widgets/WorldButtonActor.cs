namespace Blastrix;

/// <summary>
/// Base class for buttons that stay over an object in the world. While enabled, the button is the global <typeparamref name="T"/>.
/// </summary>
public abstract class WorldButtonActor<T> : SelfStartingActor where T : class
{
    [Authored] protected Button _button;
    [Authored] EventField _playerDied = new();

    protected IWorldTransformFollowingButton FollowingButton => GetDataSet<IWorldTransformFollowingButton>();

    T Controller => (T)(object)this;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.ShareDataSet(Controller);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _button.Clicked += OnClicked;
        _playerDied.Register(this, OnPlayerDied);
        DataSetRegistry<T>.ShareData(Controller);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _button.Clicked -= OnClicked;
        _playerDied.Unregister(this, OnPlayerDied);
        DataSetRegistry<T>.UnShareData(Controller);
    }

    protected abstract void OnPressed();

    // A wrecked unit stays where it is for a few seconds before it goes home. It must not start anything in that time.
    void OnPlayerDied(EventArgs args) => FollowingButton.Deactivate();

    // A button can still be clicked while it shrinks away.
    void OnClicked()
    {
        if (FollowingButton.IsActive) OnPressed();
    }
}
