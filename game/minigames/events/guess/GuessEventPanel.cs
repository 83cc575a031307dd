namespace Blastrix;

/// <summary>The parts of the panel on which the player guesses.</summary>
public class DS_GuessEventPanel : DataSet
{
    public SceneObject SelectionContainer, CountDownContainer;
    public TarvosText CountDownText;
    /// <summary>In seconds. It counts down to 0.</summary>
    public float CountDownDuration;
    public GuessEventButtonEventSender[] CountGuessButtons = [];
}

public class MNF_GuessEventPanel : TemplateSingleDataManifest<DS_GuessEventPanel>;

/// <summary>A button that gives the unit the number of bombs on it.</summary>
public class GuessEventButtonEventSender : ButtonEventSender
{
    [Authored] DSGetter<DS_GuessEventControl> _guessEventControl = DSGetter<DS_GuessEventControl>.SingleGlobal();
    [Authored] EventField<ItemKeyProvider, int> _eventToSend = new();
    [Authored] Label[] _countTexts = [];
    int _bombCount;

    public int BombCount
    {
        get => _bombCount;
        set
        {
            _bombCount = value;
            _countTexts.Write(value.ToString());
        }
    }

    protected override void OnClicked() => _eventToSend.Raise(Actor, _guessEventControl.GetDataSet(Actor)!.ChoosenBomb!, BombCount);
}

/// <summary>Offers the correct number of bombs among wrong ones, and counts down after the player has chosen.</summary>
public class State_GuessEvent_InitialPanelControl : MonoStateComponent
{
    /// <summary>Two guesses differ by at least this number of bombs.</summary>
    public const int LeastDifference = 5;

    [Authored, Resolved] DSGetter<DS_GuessEventPanel> _guessEventPanel = new();
    [Authored, Resolved] DSGetter<DS_GuessEventControl> _guessEventControl = DSGetter<DS_GuessEventControl>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MapLogic> _mapLogic = DSGetter<DS_MapLogic>.SingleGlobal();
    [Authored] EventField<ItemKeyProvider, int> _addInventoryRequest = new();
    [Authored] EventField _onCountDownFinish = new();

    DS_GuessEventPanel Panel => _guessEventPanel.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_addInventoryRequest, OnChosen);
        StartRoutine(Offer());
        UntilExit(StopAllRoutines);
    }

    /// <summary>Returns wrong guesses around the correct one. All are at least 1 and differ from each other.</summary>
    public static List<int> WrongCounts(int correct, int count)
    {
        List<int> wrong = [];
        while (wrong.Count < count)
        {
            var guess = Chance.Range(0.5f * correct, 1.5f * correct).RoundToInt();
            if (guess == correct) guess += LeastDifference;
            var step = guess >= correct ? LeastDifference : -LeastDifference;
            if (Math.Abs(guess - correct) < LeastDifference) guess += step;
            while (guess < 1 || guess == correct || wrong.Exists(other => Math.Abs(guess - other) < LeastDifference))
            {
                // There may be no room below the correct number.
                if (guess < 1) (guess, step) = (correct, LeastDifference);
                guess += step;
            }
            wrong.Add(guess);
        }
        return wrong;
    }

    IEnumerator Offer()
    {
        while (_mapLogic.Required.MapLoadingActive) yield return null;
        yield return Wait.Seconds(1);
        Panel.SelectionContainer.SetActive(true);
        var (buttons, correct) = (Panel.CountGuessButtons, _guessEventControl.Required.CorrectExplosionCount);
        var counts = WrongCounts(correct, buttons.Length - 1);
        counts.Insert(Chance.Range(0, buttons.Length), correct);
        foreach (var (button, count) in buttons.Zip(counts)) button.BombCount = count;
    }

    void OnChosen(EventArgs args, ItemKeyProvider bomb, int count)
    {
        Panel.SelectionContainer.SetActive(false);
        Panel.CountDownContainer.SetActive(true);
        Panel.CountDownText.Text = Panel.CountDownDuration.ToString("0");
        StartRoutine(CountDown());
    }

    IEnumerator CountDown()
    {
        while (Panel.CountDownDuration > 0)
        {
            Panel.CountDownDuration = MathF.Max(Panel.CountDownDuration - Clock.Delta, 0);
            Panel.CountDownText.Text = MathF.Ceiling(Panel.CountDownDuration).ToString("0");
            yield return null;
        }
        _onCountDownFinish.Raise(Actor);
    }
}

/// <summary>Sets how many bombs the unit has.</summary>
public class GuessEvent_AddBombToInventory : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored] EventField<ItemKeyProvider, int> _addInventoryRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_addInventoryRequest,
            (_, bomb, count) => _inventory.Required.SetItemCount(bomb, count, saveImmediately: false));
    }
}

/// <summary>Closes the panel when the countdown ends.</summary>
public class GuessEvent_ClosePanel : MonoStateComponent
{
    [Authored] EventField _onCountDownFinish = new();
    [Authored] EventField _close = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onCountDownFinish, _ => _close.Raise(Actor));
    }
}
