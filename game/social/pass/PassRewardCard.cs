/*
 * Switches the parts of a reward card between three looks, chosen anew from two flags on each
 * call, with no state kept in between.
 */
namespace Blastrix;

/// <summary>The card of a reward: locked, available, or empty.</summary>
public class PassRewardCard : Component
{
    const float TakenAlpha = 0.42f;

    [Authored] Image _face;
    [Authored] Label _name;
    [Authored] CanvasGroup _picture;
    [Authored] SceneObject _amount;
    [Authored] Sprite _aheadFace;
    [Authored] Sprite _readyFace;
    [Authored] Sprite _takenFace;
    [Authored] Color _aheadInk;
    [Authored] Color _readyInk;
    [Authored] Color _takenInk;
    [Authored] SceneObject[] _whileReady = [];
    [Authored] SceneObject[] _whileTaken = [];

    /// <summary>
    /// Taken takes precedence over reached: (true, false) is ready, (false, false) is ahead, and
    /// any call with isTaken set shows the taken look, dimmed and without its amount.
    /// </summary>
    public void Show(bool isReached, bool isTaken)
    {
        var isReady = isReached && !isTaken;
        _face.Sprite = isTaken ? _takenFace : isReady ? _readyFace : _aheadFace;
        _name.Color = isTaken ? _takenInk : isReady ? _readyInk : _aheadInk;
        _picture.Alpha = isTaken ? TakenAlpha : 1;
        _amount.SetActive(!isTaken);
        foreach (var shown in _whileReady) shown.SetActive(isReady);
        foreach (var shown in _whileTaken) shown.SetActive(isTaken);
    }
}
