namespace Blastrix;

/// <summary>Takes room in its parent's layout only while something shows in its spot, so that the next ones move up.</summary>
public class RoomWhileFilled : Component
{
    [Authored] Transform _spot;
    LayoutElement _element = null!;

    protected override void WhenCreated() => _element = GetComponent<LayoutElement>()!;

    protected override void WhenLateTicked()
    {
        var isEmpty = !HasContent;
        if (_element.IsIgnored != isEmpty) _element.IsIgnored = isEmpty;
    }

    bool HasContent
    {
        get
        {
            if (!_spot.sceneObject.ActiveSelf) return false;
            for (var i = 0; i < _spot.ChildCount; i++)
                if (_spot.GetChild(i).sceneObject.ActiveSelf) return true;
            return false;
        }
    }
}
