namespace Blastrix;

/// <summary>Shows both saves side by side, with marks where one of them is ahead.</summary>
public class SaveCards : Component
{
    [Authored] SaveCard _here;
    [Authored] SaveCard _account;

    protected override void WhenStarted()
    {
        var name = GlobalServices.GetService<IAuthenticationService>().UserName;
        _here.Prepare(name ?? "");
        _account.Prepare(AccountPlace.Backends.Current.Name);
        Fill().Forget(this);
    }

    async Task Fill()
    {
        var (here, account) = (await SaveSummary.ReadHere(), await SaveSummary.ReadAccount());
        if (!this.IsAlive()) return;
        _here.Show(here, account, "Level {0} there is gone for good.");
        _account.Show(account, here, $"Level {{0}} here goes to the folder \"{ReplacedSaves.FolderName}\".");
    }
}

/// <summary>One of the two saves.</summary>
public class SaveCard : Component
{
    [Authored] Label _place;
    [Authored] Label _level;
    [Authored] Label _loss;
    [Authored] SceneObject _furtherAhead;
    [Authored] SaveFigure _coins;
    [Authored] SaveFigure _deepest;
    [Authored] SaveFigure _worlds;
    [Authored] SaveFigure _played;
    [Authored] SaveFigure _lastPlayed;

    public void Prepare(string place)
    {
        _place.Text = place;
        _loss.Text = "";
        _furtherAhead.SetActive(false);
    }

    /// <param name="loss">A text that says what is lost if this save is chosen; {0} is the other save's level.</param>
    public void Show(SaveSummary? save, SaveSummary? other, string loss)
    {
        if (other is not null) _loss.Text = string.Format(loss, other.Level);
        if (save is null) return;
        _level.Text = save.Level.ToString();
        _furtherAhead.SetActive(other is not null && (save.Level, save.MinutesPlayed).CompareTo((other.Level, other.MinutesPlayed)) > 0);
        _coins.Show($"{save.Coins}", save.Coins > other?.Coins);
        _deepest.Show($"{save.DeepestInMetres:0} m", save.DeepestInMetres > other?.DeepestInMetres);
        _worlds.Show($"{save.Worlds}", save.Worlds > other?.Worlds);
        _played.Show(TimeSpan.FromMinutes(save.MinutesPlayed).FormatDuration(), save.MinutesPlayed > other?.MinutesPlayed);
        _lastPlayed.Show(save.LastPlayed == default ? "–" : PastTime.Describe(save.LastPlayed), save.LastPlayed > other?.LastPlayed);
    }
}

/// <summary>One line of a card.</summary>
public class SaveFigure : Component
{
    [Authored] Label _value;
    /// <summary>Visible if the other save has less.</summary>
    [Authored] SceneObject _better;
    [Authored] Color _betterColor;

    public void Show(string value, bool isBetter)
    {
        _value.Text = value;
        if (isBetter) _value.Color = _betterColor;
        _better.SetActive(isBetter);
    }
}
