namespace Blastrix;

/// <summary>Explains energy cells when the unit ejects an empty one for the first time.</summary>
public class Tutorial_OutOfFuel : PausingHint
{
    const float Delay = 0.5f, LowFuel = 10;

    [Authored] EventField<Actor> _fuelLaunched = new();
    [Authored] GenericKey _outOfFuelKey;
    [Authored] DSGetter<INumericAttribute> _attribute = new();

    protected override string TutorialName => "OutOfFuel_Base";
    protected override GenericKey PanelKey => _outOfFuelKey;
    protected override bool IsCompleted { get => Progress.OutOfFuelTutorialCompleted; set => Progress.OutOfFuelTutorialCompleted = value; }

    protected override void Listen()
    {
        _fuelLaunched.Register(this, OnFuelLaunched);
        StartRoutine(PreloadWhenLow());
    }

    protected override void StopListening() => _fuelLaunched.Unregister(this, OnFuelLaunched);

    IEnumerator PreloadWhenLow()
    {
        yield return Wait.Until(() => BrixGameStateProvider.IsPlayerReleased);
        var fuel = _attribute.GetDataSet(BRIXPlayerHelper_Blastrix.BlastrixActor)!;
        yield return Wait.Until(() => fuel.Current < LowFuel);
        Preload();
    }

    void OnFuelLaunched(EventArgs args, Actor cell)
    {
        if (CanShow) StartRoutine(
            MainRoutine(Delay, () => OutOfFuelPanel.FuelBar ?? transform, panel => ((OutOfFuelPanel)panel).LaunchedFuel = cell));
    }
}
