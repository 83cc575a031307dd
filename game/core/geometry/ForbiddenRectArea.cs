namespace Blastrix;

/// <summary>
/// Adds a rectangle to the level's global list of forbidden areas. The object's position is its centre, the scale its size.
/// </summary>
public class ForbiddenRectArea : AmbrelGameModeBehaviour
{
    [Authored] DSGetter<ListDataSet<Rect>> _addedBounds = DSGetter<ListDataSet<Rect>>.Global(DataSetInstallType.Key);
    Rect _selfRect;
    bool _gameModeGreetOnce;
    ListDataSet<Rect>? _registeredIn;

    protected override void WhenCreated() => _selfRect = RectUtility.PointRect(transform.Position.XY(), transform.WorldScale.XY());

    public override void OnGameModeGreet(bool wasGreet)
    {
        base.OnGameModeGreet(wasGreet);
        _gameModeGreetOnce = true;
        if (IsActiveAndEnabled) Initialize();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (_gameModeGreetOnce) Initialize();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        _registeredIn?.Remove(_selfRect);
        _registeredIn = null;
    }

    void Initialize()
    {
        if (_registeredIn is not null) return;
        _registeredIn = _addedBounds.GetDataSet(null);
        _registeredIn?.Add(_selfRect);
    }
}
