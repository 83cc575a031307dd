/*
 * Writes the rank once on entry, as the number and an ending with its own size tag; a later change
 * of the variable shows only when the state is entered again.
 */
namespace Blastrix;

/// <summary>Shows a rank as an ordinal number: 1st, 2nd, 3rd, 11th, 21st.</summary>
[Toolkit]
public class EnSetPlaceTextState : MonoStateComponent
{
    [Authored] DSVarGetter<int> _var = DSVarGetter<int>.SingleGlobal();
    [Authored] Label _textMesh;
    [Authored] string _th = "<size=50%>th";
    [Authored] string _st = "<size=50%>st";
    [Authored] string _nd = "<size=50%>nd";
    [Authored] string _rd = "<size=50%>rd";

    protected override void OnGetData()
    {
        base.OnGetData();
        _var.Get(null);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var place = _var.Value;
        // A negative rank leaves the label's text as it was.
        if (place >= 0) _textMesh.Text = place + EndingOf(place);
    }

    /// <summary>
    /// The teens are tested before the last digit: 111 gives (11, 1) and so th, while 21 gives (21,
    /// 1) and so st.
    /// </summary>
    string EndingOf(int place) => (place % 100, place % 10) switch
    {
        _ when place == 0 => "",
        (11 or 12 or 13, _) => _th,
        (_, 1) => _st,
        (_, 2) => _nd,
        (_, 3) => _rd,
        _ => _th,
    };
}

/// <summary>Shows the rank on item displays.</summary>
[Toolkit]
public class SetPlaceTextState : EnSetPlaceTextState;
