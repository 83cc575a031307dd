using Blastrix.VideoAd;

namespace Blastrix;

/// <summary>The page of the developer options that opens the capture scenes. Each has a save of its own, and Escape leads back.</summary>
public class CapturePage : Component
{
    [Authored] StudioClip[] _clips = [];
    [Authored] ScrollList _list;
    [Authored] StudioClipRow _row;
    [Authored] Toggle _showHand;
    [Authored] Button _testBombs;

    protected override void WhenCreated()
    {
        foreach (var clip in _clips) Objects.Clone(_row, _list.Content!).Show(clip);
        _showHand.Changed += isOn => VideoAdControlState.HasHand = isOn;
        _testBombs.Clicked += () => App.Restart("BombTest");
    }

    protected override void WhenEnabled() => _showHand.SetQuietly(VideoAdControlState.HasHand);
}

/// <summary>What a sequence of the capture studio shows, and the keys that it waits for.</summary>
public class StudioClip
{
    public StudioSequence Sequence;
    public string Shows = "", Cues = "";
}

/// <summary>A sequence on the capture page, with a button that opens the studio with it.</summary>
public class StudioClipRow : Component
{
    [Authored] Button _open;
    [Authored] Label _name, _shows, _cues;

    internal void Show(StudioClip clip)
    {
        (sceneObject.name, _shows.Text, _cues.Text) = (clip.Sequence.ToString(), clip.Shows, clip.Cues);
        _name.Text = sceneObject.name;
        _open.Clicked += () =>
        {
            VideoAdControlState.Chosen = clip.Sequence;
            App.Restart("Studio");
        };
    }
}
