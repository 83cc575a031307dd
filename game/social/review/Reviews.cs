namespace Blastrix;

/// <summary>The player's reviews, starting with the oldest. They are saved in a separate file.</summary>
public class ReviewBook
{
    const string FileName = "Reviews.book", Key = "Reviews";

    public List<Review> Reviews = [];

    public static ReviewBook Load() => SaveStore.Local.Load(Key, FileName, new ReviewBook()) ?? new();

    public static void Add(int stars, string text)
    {
        var book = Load();
        book.Reviews.Add(new() { Stars = stars, Text = text, Date = Clock.UtcTime });
        SaveStore.Local.Save(Key, FileName, book);
    }
}

public class Review
{
    /// <summary>From 1 to 5.</summary>
    public int Stars;
    public string Text = "";
    public DateTime Date;
}

/// <summary>Opens the review panel when a review is requested.</summary>
public class SAB_MobileReviewRequester : AmbrelApplicationBehaviour
{
    [Authored] AsyncEventField _askForReviewEvent = new();
    [Authored] GenericKey _reviewPanelKey;

    PanelHold Hold => field ??= new(this);

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _askForReviewEvent.TryRegisterEvent(null, OnRequestAskForReview, "Review");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        Hold.Release();
        _askForReviewEvent.TryUnregisterEvent(null);
    }

    void OnRequestAskForReview(IEventContext? context) => Hold.Show(_reviewPanelKey, onDone: _askForReviewEvent.FinishOperation);
}

/// <summary>The panel for a review with one to five stars and a line of text. The robot comments on the number of stars.</summary>
public class State_ReviewPanel : MonoStateComponent
{
    [Authored] Button[] _stars = [];
    [Authored] Color _chosenColor;
    [Authored] Color _otherColor;
    [Authored] Label _comment;
    /// <summary>The robot's comments: the first one for no selection, then one for each number of stars.</summary>
    [Authored] string[] _comments = [];
    [Authored] TextField _text;
    /// <summary>Lets a key reach the text field.</summary>
    [Authored] Button _writeButton;
    [Authored] Button _sendButton;
    int _chosen;

    protected override void OnEnter()
    {
        base.OnEnter();
        _text.SetQuietly("");
        Choose(0);
        for (var i = 0; i < _stars.Length; i++)
        {
            var (star, number) = (_stars[i], i + 1);
            void OnStar() => Choose(number);
            star.Clicked += OnStar;
            UntilExit(() => star.Clicked -= OnStar);
        }
        _writeButton.Clicked += _text.Focus;
        UntilExit(() => _writeButton.Clicked -= _text.Focus);
        _sendButton.Clicked += Send;
        UntilExit(() => _sendButton.Clicked -= Send);
    }

    void Choose(int stars)
    {
        _chosen = stars;
        for (var i = 0; i < _stars.Length; i++) _stars[i].GetComponent<Image>()!.Color = i < stars ? _chosenColor : _otherColor;
        _comment.Text = _comments[stars];
        _sendButton.IsInteractable = stars > 0;
    }

    void Send()
    {
        ReviewBook.Add(_chosen, _text.Text.Trim());
        GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().IsAskedForReview = true;
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}
